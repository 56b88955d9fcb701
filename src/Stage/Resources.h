#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Lark::Stage::Resources {

// The folder of the packaged files. Found by itself: beside the program or above it, or in the working folder.
std::string const& Folder();
void SetFolder(std::string folder);

// Path of a packaged file, "pictures/day.png" for example; empty when there is none. Names can't leave the folder.
std::string Find(std::string_view name);
// Content of a file; empty when it can't be read.
std::string Read(std::string const& path);
// Names of the files below a folder of the resources, with their extension, sorted.
std::vector<std::string> List(std::string_view folder, std::string_view extension);

}
