#pragma once

#include <string>

namespace Lark::Testing {

std::string TestWorldFolder(); // The packaged files that the world is made from.

// Puts a server's database with a fresh world into the folder, and returns its path.
std::string CopyTestWorld(std::string const& folder);

}
