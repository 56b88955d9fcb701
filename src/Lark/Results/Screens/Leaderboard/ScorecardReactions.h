#pragma once

#include "Core/Event.h"
#include "Core/Task.h"
#include "Lark/Results/Model/BoardContext.h"
#include "Lark/Social/Model/Reactions.h"
#include "Stage/Component.h"
#include "Stage/ControlEvent.h"
#include "Stage/LatestLoad.h"
#include "Stage/TweenSlot.h"

namespace Lark::Social {

class ReactionBar;
class ReactionsRow;

}

namespace Lark::Stage {

class Label;

}

namespace Lark::Results {

// A thumb, or the reaction that the golfer has given.
class ScorecardLikeButton final : public Stage::Component {
public:
    static MemberTable const& Members();

    void ShowLoading();
    void SetState(std::string const& reactionType, bool animate); // Empty for none.

    Stage::ControlEvent<> OnHeld;

protected:
    void OnCreate() override;

private:
    void SetIcon(std::string const& reactionType);

    Handle<Stage::Node> _buttonRoot;
    Handle<Stage::Label> _likeIcon;
    Handle<Stage::Label> _emoji;
    Handle<Stage::Node> _loadingIcon;
    float _shrinkDuration = 0.13f;
    float _enlargeDuration = 0.22f;
    Stage::TweenSlot _tween;
    Subscription _longPresses;
};

// The likes of a card on the leaderboard. They belong to its player or team; those of a match to the left side.
class ScorecardReactions final : public Stage::Component {
public:
    static MemberTable const& Members();
    void Init(BoardContext const& board, int64_t playerId);

private:
    Task<> Refresh();
    void SetState(Social::Aggregate const& aggregate, bool animate);
    Task<> Send(std::string type, bool isAdding);
    void LogReaction(std::string_view event, std::string const& type) const;
    Task<> OnClick_ToggleLike();
    void OnClick_ActivateReactionBar();
    void OnClick_OpenLikes();

    Handle<ScorecardLikeButton> _likeButton;
    Handle<Social::ReactionsRow> _reactionsRow;
    Handle<Social::ReactionBar> _reactionBar;

    std::string _key; // Empty while the server doesn't know the round or the player.
    int64_t _gameFormatId = 0;
    std::string _currentReactionType;
    int64_t _reactionCount = 0;
    Stage::LatestLoad _load{this};
};

}
