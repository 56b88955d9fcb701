#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Core/Error.h"
#include "Core/StringExtensions.h"
#include "Core/Task.h"
#include "Core/TaskUtils.h"
#include "Device/Haptics.h"
#include "Lark/Analytics/Analytics.h"
#include "Lark/Api/ReportingAPI.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Base/Services.h"
#include "Lark/Controls/Input/UnsentText.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Shell/Navigation/ViewContext.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Shell/WhileSignedIn.h"
#include "Lark/Social/Model/CommunityList.h"
#include "Lark/Social/Services/CommunityAPI.h"
#include "Lark/Storage/Drafts.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/LatestLoad.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/InputField.h"
#include "Stage/Text/Label.h"

namespace Lark::Social {

using namespace Stage;
using Shell::LoadingIndicator;
using Shell::PopupManager;
using Shell::Router;
using Shell::SignedInUserId;
using Texts::Outside;
using Texts::ScriptLocalization::Get;

enum class CategoryType {
    None = -1,
    Bot = 0,
    Offensive = 1,
    Fraud = 2,
    Impersonation = 3,
    Harassment = 4,
    Crime = 5,
    Other = 6
};
enum class ReportPageType { Category = 0, Explanation = 1, Done = 2 };

// Reports a golfer or a post in three steps, and blocks the golfer if asked to.
class IssueReportView final : public Shell::ViewBase {
public:
    static MemberTable const& Members();

private:
    void OnCreate() override;
    void OnOpen(Shell::ViewContext const& context, bool isPrevious) override;
    void OnClose(bool /*isRoutingBack*/) override { _unsent.Close(); }

    Task<> LoadName();
    void ShowPage(ReportPageType page);
    void UpdateButtons();
    void OnTextChanged(std::string const& /*text*/) { UpdateButtons(); }
    std::string Reason() const;

    void OnClick_CategoryToggled();
    void OnClick_OpenPage(int page) { ShowPage(ReportPageType(page)); }
    void OnClick_BlockToggled() { Device::IHaptic::Get().SetHaptic(Device::HapticType::Light); }
    Task<> OnClick_SendReport();
    void OnClick_Close() { Router::PreviousOrDefault(); }

    std::vector<Handle<Node>> _pages; // In the order of ReportPageType.
    Handle<ToggleGroup> _categoryToggles; // In the order of CategoryType.
    Handle<Button> _continueButton;
    Handle<Button> _submitButton;
    Handle<InputField> _reportText;
    Handle<Toggle> _blockToggle;
    Handle<Label> _blockedNameText;

    Controls::UnsentText _unsent;
    Api::ReportData _report;
    int64_t _userId = 0;
    CategoryType _setCategory = CategoryType::None;
    LatestLoad _nameLoad{this};
    LatestLoad _sending{this};
};

namespace {

Task<> Block(int64_t userId)
{
    auto const answer = co_await CommunityAPI::ChangeRelationship(
        RelationshipAction::Block, SignedInUserId(), userId, /*viaQr=*/false, /*silent=*/false, "IssueReportView");
    if (answer.HasError())
        PopupManager::Error(Get("Report_NotBlocked"), Get("Report_NotBlockedText"));
}

Task<ErrorPtr> Send(Api::ReportData report, std::string draft, std::optional<int64_t> userToBlock)
{
    LoadingIndicator::Scope const loading({.ForceShow = true, .PreventInput = true});
    auto const error =
        co_await Shell::WhileSignedIn(Services::Need<Api::ReportingAPI>().Report(std::move(report), std::move(draft)));
    Analytics::LogError(error);
    PopupManager::Error(error);
    if (!error && userToBlock)
        TaskUtils::Forget(Block(*userToBlock));
    co_return error;
}

}

void IssueReportView::OnCreate()
{
    ViewBase::OnCreate();
    _reportText->OnValueChanged.Add(this, &IssueReportView::OnTextChanged);
}

void IssueReportView::OnOpen(Shell::ViewContext const& context, bool /*isPrevious*/)
{
    auto const type = NamesOf(_report.Type).Find(context.GetParam("reporttype"), /*ignoreCase=*/true);
    if (!type) {
        PopupManager::Error(Error::UnknownError());
        return OnClick_Close();
    }
    _userId = StringExtensions::AsLong(context.GetParam("userid"));
    _report.Type = Api::ReportType(*type);
    _report.TargetId =
        _report.Type == Api::ReportType::Post ? context.GetParamOrDefault("postid") : std::to_string(_userId);

    if (BeginsAnew()) {
        _setCategory = CategoryType::None;
        ShowPage(ReportPageType::Category);
        _categoryToggles->SetAllOff(/*notifies=*/false);
        _blockToggle->SetIsOnWithoutNotify(false);
    }
    _unsent.Open(*_reportText, Storage::Drafts::PlaceOf("Reports/" + EnumText(_report.Type) + _report.TargetId));
    UpdateButtons();
    TaskUtils::Forget(LoadName());
}

Task<> IssueReportView::LoadName()
{
    _blockedNameText->SetText(Get("BlockUser"));
    auto const user = co_await _nameLoad.Only(Services::Need<Api::UserAPI>().GetByID(_userId, /*forceRefresh=*/true));
    PopupManager::Error(user.Error());
    Analytics::LogError(user.Error());
    if (!user.HasError() && user.Value())
        _blockedNameText->SetText(Get("BlockUser_Name", "Block {0}", Outside(user.Value()->FullName())));
}

void IssueReportView::ShowPage(ReportPageType page)
{
    for (std::size_t i = 0; i < _pages.size(); ++i)
        _pages[i]->SetActive(i == std::size_t(page));
}

void IssueReportView::OnClick_CategoryToggled()
{
    auto const toggles = _categoryToggles->Toggles();
    auto const chosen = std::ranges::find_if(toggles, &Toggle::IsOn);
    auto const category = chosen == toggles.end() ? CategoryType::None : CategoryType(chosen - toggles.begin());
    if (std::exchange(_setCategory, category) != category)
        Device::IHaptic::Get().SetHaptic(Device::HapticType::Light);
    UpdateButtons();
}

void IssueReportView::UpdateButtons()
{
    _continueButton->SetInteractable(_setCategory != CategoryType::None);
    _submitButton->SetInteractable(_setCategory != CategoryType::Other || !_reportText->Text().empty());
}

// For those who read the reports, so never translated.
std::string IssueReportView::Reason() const
{
    static constexpr char const* Names[] = {
        "Bot", "Offensive", "Fraud", "Impersonation", "Harassment", "Crime", "Other"};
    auto const reason = std::string("Category: ") + Names[int(_setCategory)];
    return _reportText->Text().empty() ? reason : reason + "\n\nExplanation: " + _reportText->Text();
}

Task<> IssueReportView::OnClick_SendReport()
{
    _report.Reason = Reason();
    auto const error = co_await _sending.Only(
        Send(_report, _unsent.Place(), _blockToggle->IsOn() ? std::optional(_userId) : std::nullopt));
    if (!error)
        ShowPage(ReportPageType::Done);
}

MemberTable const& IssueReportView::Members()
{
    static auto const table = MemberTable::Of<IssueReportView, ViewBase>({
        Field<&IssueReportView::_pages>(),
        Field<&IssueReportView::_categoryToggles>(),
        Field<&IssueReportView::_continueButton>(),
        Field<&IssueReportView::_submitButton>(),
        Field<&IssueReportView::_reportText>(),
        Field<&IssueReportView::_blockToggle>(),
        Field<&IssueReportView::_blockedNameText>(),
        Handler<&IssueReportView::OnClick_CategoryToggled>(),
        Handler<&IssueReportView::OnClick_OpenPage>(),
        Handler<&IssueReportView::OnClick_BlockToggled>(),
        Handler<&IssueReportView::OnClick_SendReport>(),
        Handler<&IssueReportView::OnClick_Close>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<IssueReportView>("IssueReportView");

}
