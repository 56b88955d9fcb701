/*
 * Looks up a tee's name as a text key and falls back to the name itself.
 */
#include "Lark/Courses/Model/TeeName.h"

#include "Core/Format.h"
#include "Lark/Texts/ScriptLocalization.h"

namespace Lark::Courses {

std::string TeeName(std::string_view name)
{
    return Texts::ScriptLocalization::Find(Format::Text("Tee_{0}", name)).value_or(std::string(name));
}

}
