#pragma once

#include <map>
#include <string>
#include <string_view>

// A local log file for analytics, attribution and crash reports, with one line for each entry. Nothing is sent
// anywhere.
namespace Lark::Analytics::DeveloperLog {

using Properties = std::map<std::string, std::string>;

// A file that has grown long is kept as "PATH.old". Until a log is open, entries are dropped.
bool Open(std::string const& path);
void Close();
bool IsOpen();

// 2026-05-01T10:00:00Z Mixpanel: event PlayGolf {"hcp":"12.4"}
void Write(std::string_view service, std::string_view text, Properties const& properties = {});

}
