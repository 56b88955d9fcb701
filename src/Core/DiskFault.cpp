/*
 * Simulates write errors through one countdown shared by the whole process.
 */
#include "Core/DiskFault.h"

#include <atomic>

namespace Lark {

namespace {

std::atomic<int> s_stepsLeft = 0;
std::atomic<std::errc> s_error = std::errc();

}

DiskFault::DiskFault(int failAt, std::errc error)
{
    s_error = error;
    s_stepsLeft = failAt;
}

DiskFault::~DiskFault() { s_stepsLeft = 0; }

bool DiskFault::HasStruck() const { return s_stepsLeft <= 0; }

std::error_code DiskFault::Strike()
{
    // With failAt 3, two calls pass and the third takes the counter to 0 and fails.
    if (s_stepsLeft == DiskFault::Always || (s_stepsLeft > 0 && --s_stepsLeft == 0))
        return std::make_error_code(s_error);
    return {};
}

}
