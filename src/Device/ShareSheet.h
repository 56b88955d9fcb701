#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Core/Result.h"
#include "Core/Task.h"
#include "Device/Provided.h"

namespace Lark::Device {

struct ShareAttachment {
    std::string Bytes;
    std::string ContentType;
    std::string FileName;
};

struct ShareContent {
    std::string Text;
    std::string Url;
    std::vector<ShareAttachment> Attachments;
};

enum class ShareResult { Unknown = 0, Cancelled = 1, Done = 2 };

// The system's sheet that hands texts, links and files to other applications. A desktop has none: there the application
// offers the clipboard and the downloads folder itself.
class ShareSheet : public Provided<ShareSheet> {
public:
    virtual bool IsAvailable() const = 0;
    virtual Task<Result<ShareResult>> Show(ShareContent content) = 0; // Ends when the sheet has closed.
    virtual std::string DownloadsFolder() const = 0; // Empty when there is none.

    static std::unique_ptr<ShareSheet> Create();
};

class SimulatedShareSheet final : public ShareSheet {
public:
    bool IsAvailable() const override { return Exists; }
    Task<Result<ShareResult>> Show(ShareContent content) override;
    std::string DownloadsFolder() const override { return Downloads; }

    bool Exists = true;
    std::string Downloads;
    Result<ShareResult> Answer = ShareResult::Done;
    std::vector<ShareContent> Shown;
};

}
