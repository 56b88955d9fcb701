#pragma once

#include <string>

namespace Lark {

// Keeps a second program off the same data, of which each would undo the other's changes. The system lifts it when the
// program ends, however it ends.
class FolderLock {
public:
    explicit FolderLock(std::string const& folder);
    ~FolderLock();
    FolderLock(FolderLock const&) = delete;

    bool IsTaken() const { return _isTaken; } // By another program. A folder that can't be written has no lock.

private:
    int _file;
    bool _isTaken = false;
};

}
