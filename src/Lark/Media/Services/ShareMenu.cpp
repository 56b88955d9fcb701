/*
 * Offers a menu of what can be done with a share's content and carries out the choice. Show waits
 * for Ask, whose task ends with a row's choice or with None when the menu is closed, and then
 * fills the clipboard or lets Save write the attachments on a worker. Closing the menu counts as
 * cancelled, not as an error.
 */
#include "Lark/Media/Services/ShareMenu.h"

#include <filesystem>

#include "Core/IOUtils.h"
#include "Core/MainLoop.h"
#include "Core/TaskUtils.h"
#include "Device/Clipboard.h"
#include "Lark/Controls/Overlays/Menus/BottomMenuOverlay.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Texts/OutsideText.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Media::ShareMenu {

using Device::ShareResult;
using Texts::ScriptLocalization::Get;

namespace {

enum class Choice { None, CopyLink, CopyText, Save };

Task<Choice> Ask(Device::ShareContent const& content)
{
    TaskSource<Choice> const answer;
    std::vector<Controls::ButtonListButtonConfig> rows;
    auto const offer = [&](Choice choice, char const* term, char const* icon) {
        // Captures copies of the choice and the answer, because the click comes after this
        // function has returned.
        rows.push_back({.Term = term, .Sprite = icon, .OnClickCallback = [=](bool) { answer.SetValue(choice); }});
    };
    if (!content.Url.empty())
        offer(Choice::CopyLink, "Share_CopyLink", "public");
    if (!content.Text.empty())
        offer(Choice::CopyText, "Share_CopyText", "content_copy");
    if (!content.Attachments.empty())
        offer(Choice::Save, "Share_Save", "arrow_downward");
    // A row closes the menu too, but its choice comes first.
    Controls::BottomMenuOverlay::Open(Get("Share_Title"), /*showCloseButton=*/true, rows)->AddOnCloseCallback([answer] {
        answer.SetValue(Choice::None);
    });
    return answer.GetTask();
}

// "card.png", "card (2).png" and so on. Folders in the name are dropped.
std::filesystem::path FreePath(std::filesystem::path const& folder, std::filesystem::path const& name)
{
    auto path = folder / name.filename();
    // With an error code, exists() returns false on failure instead of throwing. The search then
    // ends, and the trouble shows when the file is written.
    std::error_code ignored;
    for (int number = 2; std::filesystem::exists(path, ignored); ++number)
        path = folder / (name.stem().string() + " (" + std::to_string(number) + ")" + name.extension().string());
    return path;
}

// Stops at the first file that can't be written; those before it stay in the folder.
bool Save(std::string const& folder, std::vector<Device::ShareAttachment> const& files)
{
    if (folder.empty() || !IOUtils::DirEnsure(folder))
        return false;
    for (auto const& file : files) {
        if (!IOUtils::FileWrite(FreePath(folder, file.FileName).string(), file.Bytes))
            return false;
    }
    return true;
}

}

Task<Result<ShareResult>> Show(Device::ShareContent content)
{
    // Otherwise the menu would open without a single row.
    if (content.Url.empty() && content.Text.empty() && content.Attachments.empty())
        co_return Error::GeneralSharingError();
    auto const choice = co_await Ask(content);
    if (choice == Choice::None)
        co_return ShareResult::Cancelled;
    if (choice == Choice::Save) {
        auto const folder = Device::ShareSheet::Get().DownloadsFolder();
        // The attachments move into the worker's lambda, so the content has none from here on. The
        // folder is copied, as the message below names it.
        auto const saving =
            MainLoop::RunInBackground([folder, files = std::move(content.Attachments)] { return Save(folder, files); });
        bool const isSaved = co_await saving;
        if (!isSaved)
            co_return Error::MediaSharingError();
        // Not awaited, so the share is done without waiting for the message to be dismissed.
        TaskUtils::Forget(Shell::PopupManager::Ok(
            Get("Share_Saved"), Get("Share_SavedText", "You'll find it in {0}.", Texts::Outside(folder))));
    } else if (choice == Choice::CopyLink) {
        Device::Clipboard::Get().SetText(content.Url);
    } else {
        // The text "Hello" with a link becomes two lines, "Hello" and the link. CopyLink above
        // leaves the text out.
        Device::Clipboard::Get().SetText(content.Url.empty() ? content.Text : content.Text + "\n" + content.Url);
    }
    if (choice != Choice::Save)
        TaskUtils::Forget(Shell::PopupManager::Ok(Get("Share_Copied"), Get("Share_CopiedText")));
    co_return ShareResult::Done;
}

}
