#include "Lark/Social/Model/Post.h"

#include <algorithm>

#include "Core/MemberTable.h"
#include "Device/Clock.h"
#include "Lark/Social/Model/Reactions.h"

namespace Lark::Social {

bool PostViewer::HasReaction(std::string_view type) const
{
    return std::ranges::find(Reactions, type) != Reactions.end();
}

void PostViewer::SetReaction(std::string const& type, bool add)
{
    std::erase(Reactions, type);
    if (add)
        Reactions.push_back(type);
}

std::vector<PostReaction> PostReactions::Get(std::string_view type) const
{
    return type == ReactionTypes::Like ? Like.Data : std::vector<PostReaction>();
}

int PostReactions::GetTotal(std::string_view type) const { return type == ReactionTypes::Like ? Like.TotalCount : 0; }

void PostReactions::Set(std::string_view type, bool add, Api::User const& user)
{
    if (type != ReactionTypes::Like)
        return;
    auto const removed = std::erase_if(Like.Data, [&](PostReaction const& like) { return like.Id == user.Id; });
    Like.TotalCount = std::max(0, Like.TotalCount - int(removed));
    if (add) {
        Like.Data.push_back({user, Device::Clock::Get().UtcNow()});
        ++Like.TotalCount;
    }
}

bool Post::IsLiked() const { return Viewer.HasReaction(ReactionTypes::Like); }

std::string const& Post::GetParsedBody() const
{
    if (!_parsedBody)
        _parsedBody = PostParser::ParseBody(Body, TaggedUsers);
    return *_parsedBody;
}

void Post::SetReaction(std::string const& type, bool add, Api::User const* user)
{
    Viewer.SetReaction(type, add);
    if (user)
        Reactions.Set(type, add, *user);
}

MemberTable const& PostAction::Members()
{
    static auto const table = MemberTable::Of<PostAction>({
        Field<&PostAction::Target>(),
        Field<&PostAction::Type>(),
        Field<&PostAction::TargetUser>(),
        Field<&PostAction::CustomTarget>(),
    });
    return table;
}

MemberTable const& PostViewer::Members()
{
    static auto const table = MemberTable::Of<PostViewer>({
        Field<&PostViewer::Id>(),
        Field<&PostViewer::Reactions>(),
        Field<&PostViewer::CanDelete>(),
    });
    return table;
}

MemberTable const& PostReaction::Members()
{
    static auto const table = MemberTable::Of<PostReaction, Api::User>({
        Field<&PostReaction::CreatedAt>(),
    });
    return table;
}

MemberTable const& PostReactionPage::Members()
{
    static auto const table = MemberTable::Of<PostReactionPage>({
        Field<&PostReactionPage::Data>(),
        Field<&PostReactionPage::TotalCount>(),
    });
    return table;
}

MemberTable const& PostReactions::Members()
{
    static auto const table = MemberTable::Of<PostReactions>({
        Field<&PostReactions::Like>(),
    });
    return table;
}

MemberTable const& PostRoundCourse::Members()
{
    static auto const table = MemberTable::Of<PostRoundCourse>({
        Field<&PostRoundCourse::Name>(),
    });
    return table;
}

MemberTable const& PostRound::Members()
{
    static auto const table = MemberTable::Of<PostRound>({
        Field<&PostRound::Id>(),
        Field<&PostRound::Name>(),
        Field<&PostRound::Course>(),
        Field<&PostRound::Date>(),
    });
    return table;
}

MemberTable const& ChallengeUnit::Members()
{
    static auto const table = MemberTable::Of<ChallengeUnit>({
        Field<&ChallengeUnit::Name>(),
    });
    return table;
}

MemberTable const& PostChallenge::Members()
{
    static auto const table = MemberTable::Of<PostChallenge>({
        Field<&PostChallenge::Id>(),
        Field<&PostChallenge::Subtitle>(),
        Field<&PostChallenge::TargetScore>(),
        Field<&PostChallenge::Unit>(),
    });
    return table;
}

MemberTable const& PostPage::Members()
{
    static auto const table = MemberTable::Of<PostPage>({
        Field<&PostPage::Data>(),
        Field<&PostPage::TotalCount>(),
    });
    return table;
}

MemberTable const& Post::Members()
{
    static auto const table = MemberTable::Of<Post>({
        Field<&Post::Id>(),
        Field<&Post::Type>(),
        Field<&Post::Title>(),
        Field<&Post::Body>(),
        Field<&Post::ExtraHeader>(),
        Field<&Post::Deeplink>(),
        Field<&Post::DeeplinkTerm>(),
        Field<&Post::TaggedUsers>(),
        Field<&Post::Creator>(),
        Field<&Post::CreatedAt>(),
        Field<&Post::Parent>(),
        Field<&Post::File>(),
        Field<&Post::Icon>(),
        Field<&Post::AdFile>(),
        Field<&Post::Action>(),
        Field<&Post::Round>(),
        Field<&Post::Challenge>(),
        Field<&Post::Comments>(),
        Field<&Post::Media>(),
        Field<&Post::Viewer>(),
        Field<&Post::Reactions>(),
    });
    return table;
}

}
