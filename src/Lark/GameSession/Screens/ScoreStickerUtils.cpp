#include "Lark/GameSession/Screens/ScoreStickerUtils.h"

#include <algorithm>

#include "Core/Text.h"
#include "Lark/Results/Screens/ScorecardSticker.h"
#include "Stage/PoolingSystem.h"

namespace Lark::GameSession::ScoreStickerUtils {

using namespace Stage;

namespace {

constexpr char Better[] = "UI/Elements/Scorecard/ScorecardStickerBetter";
constexpr char Eagle[] = "UI/Elements/Scorecard/ScorecardStickerEagle";
constexpr char Birdie[] = "UI/Elements/Scorecard/ScorecardStickerBirdie";
constexpr char Par[] = "UI/Elements/Scorecard/ScorecardStickerPar";
constexpr char ParFade[] = "UI/Elements/Scorecard/ScorecardStickerParFading";
constexpr char Bogey[] = "UI/Elements/Scorecard/ScorecardStickerBogey";
constexpr char DoubleBogey[] = "UI/Elements/Scorecard/ScorecardStickerDoubleBogey";
constexpr char Worse[] = "UI/Elements/Scorecard/ScorecardStickerWorse";
constexpr char RedTie[] = "UI/Elements/Scorecard/ScorecardStickerRedTie";
constexpr char RedWin[] = "UI/Elements/Scorecard/ScorecardStickerRedWin";
constexpr char BlueTie[] = "UI/Elements/Scorecard/ScorecardStickerBlueTie";
constexpr char BlueWin[] = "UI/Elements/Scorecard/ScorecardStickerBlueWin";
constexpr char HiddenHole[] = "UI/Elements/Scorecard/ScorecardStickerHiddenHole";

Node* PrepSticker(std::string_view path, Node* parent, std::string_view text, StickerOptions const& options)
{
    auto const sticker = PoolingSystem::Get<Results::ScorecardSticker>(path);
    auto const node = sticker->GetNode();
    node->SetParent(parent);
    sticker->SetStickerText(text);
    sticker->SetTextColor(options.FontColor);
    sticker->SetFontSize(options.FontSize.value_or(DefaultFontSize));
    sticker->SetRudev(options.IsRudev);
    node->SetActive(true);
    return node;
}

}

std::string_view GetTypeForGoodness(int goodness, StickerOptions const& options)
{
    if (options.IsHiddenHole)
        return HiddenHole;
    if (goodness == 0 && options.UseFadingParSticker)
        return ParFade;
    constexpr std::string_view bestFirst[] = {Better, Eagle, Birdie, Par, Bogey, DoubleBogey, Worse};
    return bestFirst[std::clamp(goodness, -3, 3) + 3];
}

Node* GetStickerByGoodness(int goodness, Node* parent, std::string_view stickerText, StickerOptions const& options)
{
    return PrepSticker(GetTypeForGoodness(goodness, options), parent, stickerText, options);
}

Node* GetStickerByGoodness(Game::ScorecardHole const& hole, Node* parent, StickerOptions options)
{
    options.IsRudev = hole.RudevUsed;
    bool const hasResult = !Text::IsBlank(hole.Score) && hole.Score != "-";
    return GetStickerByGoodness(hasResult ? hole.ToPar : 0, parent, hole.Score, options);
}

Node* GetRedMatchplaySticker(bool isWin, Node* parent, std::string_view stickerText, std::optional<float> fontSize)
{
    return PrepSticker(isWin ? RedWin : RedTie, parent, stickerText, {.FontSize = fontSize});
}

Node* GetBlueMatchplaySticker(bool isWin, Node* parent, std::string_view stickerText, std::optional<float> fontSize)
{
    return PrepSticker(isWin ? BlueWin : BlueTie, parent, stickerText, {.FontSize = fontSize});
}

}
