/*
 * Shows the server in use as one switched-on toggle in a list and passes a tester's choice on to
 * APIRequest. The class keeps no copy of the choice: SelectCurrent asks APIRequest again whenever
 * the list must be right.
 */
#include "Lark/Developers/Screens/ServerOverride.h"

#include "Core/Log.h"
#include "Core/MemberTable.h"
#include "Lark/Api/APIRequest.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Stage/Controls/Control.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Developers {

using Api::APIRequest;

void ServerOverride::OnStart()
{
    Log::Info("ServerOverride::Start: " + EnumText(APIRequest::GetServer()));
    SelectCurrent();
    _dropdown->SetActive(false);
}

void ServerOverride::SelectCurrent()
{
    // A toggle's place in the list is its ServerType number, so both must keep the same order.
    // Setting it without notice keeps this refresh from counting as a choice.
    for (size_t i = 0; i < _options.size(); ++i)
        _options[i]->SetIsOnWithoutNotify(int(i) == int(APIRequest::GetServer()));
}

void ServerOverride::OnClick_EnableDropdown()
{
    _dropdown->SetActive(true);
    SelectCurrent();
}

void ServerOverride::OnSelect_ChangeServer(int index)
{
    // The choice that is left goes off before the new one comes on.
    if (size_t(index) >= _options.size() || !_options[size_t(index)]->IsOn())
        return;
    // A negative index was turned away above too, as the cast to size_t makes it huge.
    auto const server = ServerType(index);
    Log::Info("ServerOverride::OnSelect_ChangeServer: " + EnumText(server));
    if (APIRequest::TrySetOverrideServer(server))
        return;
    Shell::PopupManager::Error("Selected server is not supported");
    // The refused toggle is already on, so the mark has to go back to the server still in use.
    SelectCurrent();
}

MemberTable const& ServerOverride::Members()
{
    static auto const table = MemberTable::Of<ServerOverride>({
        Field<&ServerOverride::_dropdown>(),
        Field<&ServerOverride::_options>(),
        Handler<&ServerOverride::OnClick_EnableDropdown>(),
        Handler<&ServerOverride::OnSelect_ChangeServer>(),
    });
    return table;
}

static Stage::ComponentType const Registered = Stage::ComponentType::Add<ServerOverride>("ServerOverride");

}
