#pragma once

#include "Core/Task.h"
#include "Lark/Controls/Lists/ListScrollRect.h"
#include "Lark/Social/Model/Post.h"
#include "Lark/Social/Screens/Posts/FeedActionsButton.h"
#include "Lark/Social/Screens/Posts/PostParts.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

// The card of a post, the same in a feed, on the post screen and on a profile: author, text, counts and buttons.
// Each kind of post adds its own middle (SocialFeedElements.h). It follows the post's likes while it is active.
class SocialFeedElementBase : public Stage::Component {
public:
    static MemberTable const& Members();

    // A card from the pool, outside any list. Null for a kind of post that has none.
    static SocialFeedElementBase* AddTo(Stage::Node* parent, PostPtr const& post);

    void SetPost(PostPtr post, Controls::ListScrollRect* parentRect);
    void UpdateLikesOrComments();

protected:
    virtual void ShowContent(PostPtr const& post) = 0;
    Post const& GetPost() const { return *_post; }
    bool IsInList() const { return bool(_parentRect); }

    void OnEnable() override;
    void OnDisable() override { _reactedTo.End(); }

private:
    void OnPostReactedTo(Post const& post);
    void ShowChange();
    Task<> Like();
    void OnClick_Like();
    void OnClick_StartCommenting();

    Handle<FeedProfileElement> _profileElement;
    Handle<FeedTextContent> _postHeader;
    Handle<FeedTextContent> _textContent;
    Handle<FeedLikeElement> _likeElement;
    Handle<FeedActionsButton> _feedActionsButton;
    Handle<Stage::Label> _likeButtonImage;
    Handle<Stage::Label> _likeButtonText;
    Handle<Stage::Label> _commentButtonText;

    PostPtr _post;
    Handle<Controls::ListScrollRect> _parentRect;
    Subscription _reactedTo;
    Stage::LatestLoad _like{this, Stage::LatestLoad::Until::Released};
};

}
