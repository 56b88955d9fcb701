#pragma once

#include "Stage/ControlEvent.h"
#include "Stage/Tween.h"
#include "Stage/Component.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Lark::Stage {

// Plays named animations that are defined in a template:
//
//     <StateAnimator>
//         <States Name="Open" OnEnd="OnOpened">
//             <Tracks Node="Left" Property="X" From="0" To="-200" Duration="0.3" Ease="OutCubic"/>
//             <Tracks Node="Title" Property="Alpha" To="1" Delay="0.2" Duration="0.1"/>
//         </States>
//         <States Name="Selected" When="selected"> ... </States>
//     </StateAnimator>
class StateAnimator : public Component {
public:
    enum class Property { X, Y, Width, Height, Scale, Rotation, Alpha, FillAmount };

    struct Track {
        Handle<Stage::Node> Node;
        StateAnimator::Property Property = StateAnimator::Property::X;
        std::optional<float> From; // Defaults to the current value.
        float To = 0;
        float Delay = 0;
        float Duration = 0.24f;
        Stage::Ease Ease = Stage::Ease::OutCubic;

        static MemberTable const& Members();
    };
    struct State {
        std::string Name;
        std::string When;      // Plays when this flag is set; "!flag" when it is cleared.
        bool Repeats = false;
        std::vector<Track> Tracks;
        ControlEvent<> OnEnd;

        static MemberTable const& Members();
    };

    std::vector<State> States;
    std::string StartState;    // Played at every enabling.

    // False when there is no such state. The one that plays stops where it is.
    bool Play(std::string_view name);
    void Handle_Play(std::string name) { Play(name); } // For events in templates.
    void Stop();
    bool IsPlaying() const { return _sequence && _sequence->IsActive(); }
    std::string const& Current() const { return _current; }

    bool GetFlag(std::string const& name) const;
    void SetFlag(std::string const& name, bool value);

    static MemberTable const& Members();

protected:
    void OnEnable() override;
    void OnDisable() override { Stop(); }

private:
    std::string _current;
    std::map<std::string, bool> _flags;
    SequencePtr _sequence;
};
EnumNames const& NamesOf(StateAnimator::Property);

}
