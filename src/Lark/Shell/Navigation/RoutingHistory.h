#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Event.h"
#include "Core/IBinarySerializable.h"
#include "Lark/Base/AppConfig.h"
#include "Lark/Shell/Navigation/ViewContext.h"

namespace Lark::Shell {

class PageGame;

struct HistoryItem {
    std::string Uri; // Empty stands for no entry.
    bool IsRefresh = false; // Only in events: the route was opened again while it was the newest.
    bool IsGameView = false;
    bool IsGamePlayView = false;
    bool IsRestorable = false;
    std::shared_ptr<PageGame const> Game; // Null after a restart, as the file doesn't have it.

    bool operator==(HistoryItem const&) const = default;
};

// The back stack of routes. It is saved at every navigation, so that a restart shortly afterwards resumes at the same
// screen.
class RoutingHistory : public IBinarySerializable {
public:
    // Restores what the file holds, if it is young enough, and deletes the file.
    explicit RoutingHistory(HistoryFileConfig config);

    // The new entry, and whether the move went back. Listeners may open other routes.
    Event<HistoryItem const&, bool> OnHistoryUpdated;

    void Next(std::string const& uri, ViewContext const& context, bool isLatest); // For the router.
    bool Previous(); // False when nothing is left.
    void KeepGame(std::shared_ptr<PageGame const> game); // With the newest entry.
    void RemoveLatest(); // Raises no event.
    void Clear(bool keepLatest);

    HistoryItem GetLatestEntry() const { return Entry(0); }
    HistoryItem GetPreviousEntry() const { return Entry(1); }
    bool HasHistory() const { return !_stack.empty(); }
    int Count() const { return int(_stack.size()); }

    void SaveHistoryToFile() const;
    void ConsumeHistoryFile() const; // Deletes it.

    std::string Serialize() const override;
    void Deserialize(std::string_view data) override; // Damaged data changes nothing.

private:
    HistoryItem Entry(size_t fromTop) const
    {
        return fromTop < _stack.size() ? _stack[_stack.size() - 1 - fromTop] : HistoryItem();
    }
    void RestoreFromFile();

    std::vector<HistoryItem> _stack; // The newest is the last.
    HistoryFileConfig _config;
    Subscriptions _saving;
};

}
