#pragma once

#include <system_error>

namespace Lark {

// Lets one step of writing files fail, to test what is left behind. Until the end of the scope:
//
//     for (int failAt = 1;; ++failAt) {
//         DiskFault const fault(failAt);
//         ... save, then check that the file is the old one or the new one ...
//         if (!fault.HasStruck())
//             break; // Every step has had its turn.
//     }
class DiskFault {
public:
    static constexpr int Always = -1; // From the first step on, as on a full disk.

    explicit DiskFault(int failAt, std::errc error = std::errc::no_space_on_device);
    ~DiskFault();
    DiskFault(DiskFault const&) = delete;
    DiskFault& operator=(DiskFault const&) = delete;

    bool HasStruck() const;

    // Called before each step of a write. Returns the error to simulate, if any.
    static std::error_code Strike();
};

}
