/*
 * Creates nodes from templates by path, answering null for a blank or unknown path instead of
 * instantiating.
 */
#include "Stage/SceneNodeExtensions.h"

#include "Stage/Templates/Template.h"

namespace Lark::Stage {

Node* SceneNodeUtils::InstantiateResource(std::string_view path)
{
    bool const isBlank = path.find_first_not_of(" \t\r\n") == path.npos;
    return isBlank || !Templates::Exists(path) ? nullptr : Templates::Instantiate(path);
}

}
