#pragma once

#include <memory>
#include <string>

#include "Core/Task.h"
#include "Lark/Chat/Model/Conversation.h"
#include "Lark/Game/Model/EventBase.h"
#include "Stage/Component.h"
#include "Stage/LatestLoad.h"

namespace Lark::Stage {

class Button;
class Label;

}

namespace Lark::Chat {

// Leads the players of a tournament or a Red-vs-Blue event into their group chat, which its creator makes with it
// (template UI/Chat/GameButton).
class GameConversationButton final : public Stage::Component {
public:
    static MemberTable const& Members();

    void Init(std::shared_ptr<Game::EventBase> game); // Null hides it.

    static void MarkDeleted(Game::EventBase& game, std::string const& conversationId); // If that is the game's chat.

private:
    Task<> OnClick_OpenConversation();
    Task<> TryJoinConversation(std::shared_ptr<Game::EventBase> game);
    Task<> TryCreateConversation(std::shared_ptr<Game::EventBase> game);

    Handle<Stage::Button> _button;
    Handle<Stage::Label> _buttonText;

    std::shared_ptr<Game::EventBase> _game;
    Stage::LatestLoad _opening{this};
};

}
