// The includes and forward declarations that a record's header needs.
//
//     struct CourseHole {
//         int HoleNumber = 0;
//         std::optional<FairwayGPS> FairwayGps;
//
//         static MemberTable const& Members();
//     };
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Lark {

class MemberTable; // Core/MemberTable.h
class EnumNames; // Core/EnumNames.h

}
