/*
 * Holds an exclusive flock on a file in the folder until the destructor closes it; only
 * EWOULDBLOCK counts as taken.
 */
#include "Core/FolderLock.h"

#include <cerrno>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace Lark {

FolderLock::FolderLock(std::string const& folder)
    : _file(open((folder + "/lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600))
{
    _isTaken = _file >= 0 && flock(_file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

FolderLock::~FolderLock()
{
    if (_file >= 0)
        close(_file);
}

}
