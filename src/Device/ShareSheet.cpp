/*
 * Supplies a share sheet that is unavailable and answers Show with an error, yet still finds the
 * downloads folder, and lets the simulated one record its content and return a preset answer.
 */
#include "Device/ShareSheet.h"

#include <cstdlib>

namespace Lark::Device {

namespace {

class NoShareSheet final : public ShareSheet {
public:
    bool IsAvailable() const override { return false; }
    Task<Result<ShareResult>> Show(ShareContent) override { co_return Error::GeneralSharingError(); }

    std::string DownloadsFolder() const override
    {
        // An empty variable counts as unset, as does an empty HOME below.
        if (auto const folder = std::getenv("XDG_DOWNLOAD_DIR"); folder && *folder)
            return folder;
        auto const home = std::getenv("HOME");
        return home && *home ? std::string(home) + "/Downloads" : "";
    }
};

}

std::unique_ptr<ShareSheet> ShareSheet::Create() { return std::make_unique<NoShareSheet>(); }

Task<Result<ShareResult>> SimulatedShareSheet::Show(ShareContent content)
{
    Shown.push_back(std::move(content));
    co_return Answer;
}

}
