#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "Core/Event.h"
#include "Core/Task.h"
#include "Core/ViewInterfaces.h"
#include "Lark/Play/Services/HoleEntry.h"
#include "Stage/Color.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/TweenSlot.h"

namespace Lark::Stage {

class Label;
class ScrollView;

}

namespace Lark::Statistics {

class StatsEntryKeyboard;

}

namespace Lark::Play {

class EnterScorePlayerSettings;
class KeyboardSlide;
class ScoreEntryKeyboard;
class ScoreEntryPlayerField;
enum class ScoreType;

struct ScoreEntryOptions {
    std::function<void()> OnAdvance; // The hole is complete. Called before the overlay closes.
    bool SinglePlayer = false; // The others of the group aren't shown.
    bool AllowClosedEdit = false; // Also in a game, round or group that has finished.
};

struct ScoreEntryOutcome {
    int Hole = 0;
    bool IsUpdatedScore = true; // Every entry has replaced a played score.
    bool AdvanceToNextHole = false;
};

// Enters the strokes and statistics of GameManager::CurrentHole() for a group, one player or team after the other, and
// closes itself when all have a score.
class EnterScoreOverlayView final : public Stage::Component, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

    // If the hole can't be entered, only the closing event is raised.
    static void Open(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, Game::RoundGroupPtr const& group,
        int64_t playerId, ScoreEntryOptions options = {});
    static Event<ScoreEntryOutcome const&>& OnEnterScoreOverlayClosed();

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { Close(); }

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    void Begin(HoleEntry const& entry, int64_t playerId, ScoreEntryOptions options);
    void FadeIn();
    void Close();
    void Remove();

    HoleEntry Entry() const;
    void OnGameChanged();
    void ShowFields(HoleEntry const& entry);
    void ShowScoreKeyboard();
    void Select(int64_t id);
    void ArrangeFields();
    float FocusOffset() const;

    Task<> AwaitScores(); // Once the golfer has stopped typing.
    void StopAwaiting();
    void SetScore(int strokes, bool spendsLife);
    Task<> Confirm(Game::HoleScore score, ScoreType type);
    void TryFinish(Game::HoleScore score);
    void Store(Game::HoleScore const& score);
    void Finish(Game::HoleScore const& score);
    Task<> FinishHole();

    void OnFieldTapped(int64_t id);
    void OnClick_Close();
    void SetSettingsMode(bool isOn);

    Handle<Stage::CanvasGroup> _canvasGroup;
    Handle<Stage::CanvasGroup> _topPanelCanvasGroup;
    Handle<Stage::Node> _inputBlocker;
    Handle<Stage::Node> _safeArea;
    Handle<Stage::Label> _holeInfo;
    Handle<EnterScorePlayerSettings> _playerSettings;
    Handle<Stage::ScrollView> _playersScroll;
    Handle<ScoreEntryPlayerField> _fieldTemplate;
    Handle<ScoreEntryKeyboard> _scoreKeyboard;
    Handle<KeyboardSlide> _scoreSlide;
    Handle<Statistics::StatsEntryKeyboard> _statsKeyboard;
    Handle<KeyboardSlide> _statsSlide;
    float _heightAboveStats = 385; // The top bar and one row.

    ScoreEntryOptions _options;
    ScoreEntryOutcome _outcome;
    int64_t _roundId = 0;
    int64_t _groupId = 0;
    int _hole = 0;
    std::vector<int64_t> _ids; // Those who are shown.
    std::vector<Handle<ScoreEntryPlayerField>> _fields;
    int64_t _currentPlayerId = 0;
    Game::PlayerPtr _currentPlayer; // Null for a team.
    bool _awaitsScores = false; // The hole lacks some, and nothing is being typed.
    Stage::LatestLoad _pause{this};
    std::optional<int> _preliminaryStrokes; // Shown for the current player, but not stored.
    Stage::Color _statusBarColor;
    Subscription _gameChanges;
    Subscription _navigation;
    Stage::LatestLoad _question{this};
    Stage::TweenSlot _fade;
    Stage::TweenSlot _focus;
};

}
