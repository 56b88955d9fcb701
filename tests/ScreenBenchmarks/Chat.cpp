/*
 * Measures whether a new message costs more to draw in a long conversation than in a short one.
 * The same step is counted among some 50 messages and again among 10,000, each time after an
 * uncounted run.
 */
#include "Lark/Chat/ChatTest.h"
#include "ScreenBenchmarks/Instructions.h"

using namespace Lark;
using namespace Lark::Benchmarks;
using namespace Lark::Chat;

TEST_CASE_FIXTURE(ChatTest, "A new message in a long conversation")
{
    for (int i = 0; i < 50; ++i)
        Say(i % 3 == 0 ? "nora.lindqvist" : "amina.yusuf", Private, "Shall we play the back nine, too?");
    OpenChat(Private);
    while (Chats.Messages()->HasNext())
        Await(Chats.Messages()->Next());
    Wait(3);

    auto const costOfMessage = [this] {
        // Sending stays outside the count, which covers only the four frames that follow.
        Say("amina.yusuf", Private, "Shall we play the back nine, too?");
        return CountInstructions([this] { DrawFrames(*this, 4); });
    };
    costOfMessage(); // Rows are made and glyphs drawn.
    auto const few = costOfMessage();

    // As if the golfer had read all the way back.
    auto& messages = Chats.Messages()->Data();
    while (messages.size() < 10'000) {
        messages.push_back(std::make_shared<Message>(*messages[10]));
        // The size grows with each copy, so no two copies share an Id.
        messages.back()->Id = "old" + std::to_string(messages.size());
    }
    costOfMessage();
    CheckRatio("A new message among 10,000 and among 50", costOfMessage(), few, 1.2);
}
