#include "Lark/Chat/Screens/GameConversationButton.h"

#include "Core/Json.h"
#include "Lark/Api/Connection.h"
#include "Lark/Chat/Screens/ConversationViewBase.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Controls/Control.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Chat {

using Game::EventBase;
using Texts::ScriptLocalization::Get;

namespace {

constexpr std::size_t MinPlayerCount = 3; // Two have their private conversation.

ConversationPtr ConversationOf(EventBase const& game)
{
    return Json::Read<ConversationPtr>(Json::Write(game.Conversation)).Value();
}

void SetConversation(EventBase& game, ConversationPtr const& conversation)
{
    game.Conversation = Json::Read<JsonValue>(Json::Write(conversation)).Value();
}

// A Red-vs-Blue event asks the server also about a deleted one.
bool HasChat(EventBase const& game)
{
    auto const conversation = ConversationOf(game);
    return conversation && (!conversation->IsDeleted || game.GetGameEventType() == Game::GameEventType::RedsVsBlue);
}

void Open(EventBase& game, ConversationPtr const& conversation)
{
    SetConversation(game, conversation);
    Manager().OpenConversation(conversation, /*clearRouteHistory=*/false);
}

void HandleError(ErrorPtr const& error, std::string const& method)
{
    if (error->Source.empty())
        error->SetSource(method);
    error->DebugLog("GameConversationButton::" + method + ": ");
    Services::Need<GameSession::GameService>().Analytics.Error(error);
    Shell::PopupManager::Error(error);
}

}

void GameConversationButton::Init(std::shared_ptr<EventBase> game)
{
    auto const userId = Shell::SignedInUserId();
    _game = std::move(game);
    bool const isPlayer = _game && _game->HasPlayer(userId);
    bool const isCreator = isPlayer && _game->IsCreator(userId);
    GetNode()->SetActive(isCreator || (isPlayer && ConversationOf(*_game)));
    _buttonText->SetText(Get(isCreator && !HasChat(*_game) ? "CreateConversation" : "OpenConversation"));
    _button->SetInteractable(!isCreator || _game->GetPlayers().size() >= MinPlayerCount);
}

void GameConversationButton::MarkDeleted(EventBase& game, std::string const& conversationId)
{
    auto const conversation = ConversationOf(game);
    if (!conversation || conversation->Id != conversationId)
        return;
    conversation->IsDeleted = true;
    SetConversation(game, conversation);
}

Task<> GameConversationButton::OnClick_OpenConversation()
{
    bool const creates = !HasChat(*_game) && _game->IsCreator(Shell::SignedInUserId());
    return creates ? TryCreateConversation(_game) : TryJoinConversation(_game);
}

Task<> GameConversationButton::TryJoinConversation(std::shared_ptr<EventBase> game)
{
    auto const joined = co_await _opening.Only(Manager().GameConversationJoin(game->Id()));
    if (!joined.HasError())
        Open(*game, joined.Value());
    else if (Api::Connection::IsForbidden(*joined.Error()) && game->IsCreator(Shell::SignedInUserId()))
        co_await TryCreateConversation(game);
    else if (Api::Connection::IsRefused(*joined.Error()))
        HandleError(Error::ConversationDeleted()->Wrap(joined.Error()), "TryJoinConversation");
    else
        HandleError(joined.Error(), "TryJoinConversation");
}

Task<> GameConversationButton::TryCreateConversation(std::shared_ptr<EventBase> game)
{
    if (!co_await Shell::PopupManager::Confirm(
            Get("CreateConversation_ConfirmPopup_Title"), Get("CreateConversation_ConfirmPopup_Text")))
        co_return;
    auto const created = co_await _opening.Only(Manager().GameConversationCreate(game->Id()));
    if (created.HasError())
        HandleError(created.Error(), "TryCreateConversation");
    else
        Open(*game, created.Value());
}

MemberTable const& GameConversationButton::Members()
{
    static auto const table = MemberTable::Of<GameConversationButton>({
        Field<&GameConversationButton::_button>(),
        Field<&GameConversationButton::_buttonText>(),
        Handler<&GameConversationButton::OnClick_OpenConversation>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<GameConversationButton>("GameConversationButton");

}
