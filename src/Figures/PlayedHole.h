#pragma once

#include <optional>

// What the application and the server work out from a golfer's holes by the same rules.
namespace Lark::Figures {

enum class TeeShot { NotEntered, Left, Fairway, Right };
enum class GreenShot { NotEntered, Left, Right, Short, Long, Hit };

inline constexpr int NotEntered = -1;

// What a golfer did on a hole.
struct PlayedHole {
    int Number = 0;
    int Par = 0;
    int StrokeIndex = 0;
    int Strokes = 0; // 0 when picked up, NotEntered on a hole that a match has left unplayed.
    int Putts = NotEntered;
    int Chips = NotEntered;
    int Sands = NotEntered;
    int Penalties = NotEntered;
    int FirstPuttLength = NotEntered; // One of five ranges, from 1.
    TeeShot Tee = TeeShot::NotEntered;
    GreenShot Green = GreenShot::NotEntered;
    std::optional<bool> UpAndDown;
    std::optional<bool> BunkerSave;

    bool HasResult() const { return Strokes > 0; }
    int ToPar() const { return Strokes - Par; }
    // As follows from strokes, putts and par, or else as the golfer says.
    std::optional<bool> IsGreenInRegulation() const;
    // The round may have moved to another course since the shots were entered. So they are made to fit its par: no fairway
    // on a par 3, and the green hit or missed as the strokes say.
    PlayedHole WithShotsByPar() const;
};

}
