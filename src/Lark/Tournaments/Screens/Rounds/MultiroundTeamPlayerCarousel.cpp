/*
 * Opens an overlay with one card for each member of a team in a round, laid side by side in a
 * pager. Open() looks up the members, clears the pager, adds the cards through AddCard() and goes
 * to the first one. From then on the pager's page changes and the move buttons drive it, and
 * OnPageChanged() keeps the position text in step. Done returns the overlay to the pool.
 */
#include "Lark/Tournaments/Screens/Rounds/MultiroundTeamPlayerCarousel.h"

#include "Core/Format.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Play/Screens/Players/PlayerCard.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Stage/Controls/SnapPager.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

void MultiroundTeamPlayerCarousel::Open(
    Game::GameEventPtr const& game, Game::EventRoundPtr const& round, int64_t groupId, int64_t teamId)
{
    if (!game || !round || groupId == 0 || teamId == 0)
        return;
    // Looked up before the overlay opens, so that a team without members in this round doesn't
    // bring up an empty one.
    auto const members = Game::PlayedGroups::GetMembers(*game, round->Id(), teamId);
    if (members.empty())
        return;
    auto& overlay = *Shell::AppCanvas::Instance()->OpenResourceToView<MultiroundTeamPlayerCarousel>(
        "UI/Overlays/MultiroundTeamPlayerCarousel", /*ignoreStatusBarAndSafeArea=*/true);
    // The overlay is pooled, so the pager may still hold the cards of the team that was shown
    // last.
    Stage::PoolingSystem::ReleaseChildren(overlay._carousel->Content.Get());
    for (auto const& member : members)
        overlay.AddCard(game, round, groupId, member);
    overlay._carousel->JumpTo(0);
    // Called by hand, so that the position text is right for this team even if the jump to page 0
    // reports no change.
    overlay.OnPageChanged(0);
}

void MultiroundTeamPlayerCarousel::AddCard(
    Game::GameEventPtr const& game, Game::EventRoundPtr const& round, int64_t groupId, Game::PlayerPtr const& player)
{
    auto& card = *Stage::PoolingSystem::Get<Play::PlayerCard>("UI/Elements/PlayerCard");
    auto& page = *card.GetNode();
    page.SetActive(true);
    _carousel->AddPage(&page);
    // Anchored to the left edge and stretched over the full height, so only the width needs a
    // size: one reference screen per page.
    page.SetAnchors({0, 0}, {0, 1});
    page.SetSizeDelta({Shell::AppCanvas::RefResolution.X, 0});
    page.SetAnchoredY(0);
    card.Setup({.Type = Play::PlayerCardType::Multiround,
        .Event = game,
        .Round = round,
        .Group = game->GetGroupById(groupId),
        .Player = player,
        .IsTeamPlayer = true});
}

void MultiroundTeamPlayerCarousel::OnPageChanged(int page)
{
    // Pages count from 0 but are shown from 1: page 0 of 4 reads "1 / 4".
    _position->SetText(Format::Text("{0} / {1}", page + 1, _carousel->PageCount()));
}

// Counts from the target page, so quick taps add up: a second step of 1 while it heads for page 2
// leads to page 3.
void MultiroundTeamPlayerCarousel::OnClick_Move(int pages) { _carousel->GoTo(_carousel->TargetPage() + pages); }

void MultiroundTeamPlayerCarousel::OnClick_Done() { Stage::PoolingSystem::Release(this); }

MemberTable const& MultiroundTeamPlayerCarousel::Members()
{
    static auto const table = MemberTable::Of<MultiroundTeamPlayerCarousel>({
        Field<&MultiroundTeamPlayerCarousel::_carousel>(),
        Field<&MultiroundTeamPlayerCarousel::_position>(),
        Handler<&MultiroundTeamPlayerCarousel::OnPageChanged>(),
        Handler<&MultiroundTeamPlayerCarousel::OnClick_Move>(),
        Handler<&MultiroundTeamPlayerCarousel::OnClick_Done>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MultiroundTeamPlayerCarousel>("MultiroundTeamPlayerCarousel");

}
