#include "Core/TaskUtils.h"
#include "Lark/Chat/Screens/ConversationViewBase.h"
#include "Lark/Chat/Screens/Messages/ConversationMediaComponent.h"
#include "Lark/Controls/Lists/ItemList.h"
#include "Stage/Templates/ComponentType.h"

#include <span>

namespace Lark::Chat {

using namespace Stage;

class ConversationMediaListRow final : public Component {
public:
    static constexpr std::size_t ComponentsInRow = 3;

    static MemberTable const& Members()
    {
        static auto const table =
            MemberTable::Of<ConversationMediaListRow>({Field<&ConversationMediaListRow::_cells>()});
        return table;
    }

    void Setup(std::vector<MessagePtr> const& messages)
    {
        for (std::size_t i = 0; i < _cells.size(); ++i)
            _cells[i]->SetMessage(i < messages.size() ? messages[i] : nullptr);
    }

private:
    std::vector<Handle<ConversationMediaComponent>> _cells;
};

// The photos and videos of a conversation, newest first.
class ConversationMedia final : public ConversationViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ConversationMedia, ConversationViewBase>({
            Field<&ConversationMedia::_list>(),
            Field<&ConversationMedia::_rowTemplate>(),
            Handler<&ConversationMedia::Reload>(),
        });
        return table;
    }

private:
    void OnLoadingStarted(ConversationPtr const& known) override
    {
        if (!known || std::exchange(_lastConvId, known->Id) != known->Id)
            _list->ShowLoading();
    }

    void OnOpen(ConversationPtr const&, bool) override { Follow(); }
    void OnConversationUpdated(ConversationPtr const&) override { Follow(); } // It may have a new pager.

    void Reload()
    {
        TaskUtils::Forget(Manager().Media()->TryAgain());
        Follow();
    }

    void Follow()
    {
        _list->ShowPages(Manager().Media(), [this](Controls::RowList& rows, std::vector<MessagePtr> const& messages) {
            for (std::span rest(messages); !rest.empty();) {
                auto const row = rest.first(std::min(rest.size(), ConversationMediaListRow::ComponentsInRow));
                rows.Add(_rowTemplate, std::vector(row.begin(), row.end()));
                rest = rest.subspan(row.size());
            }
        });
    }

    Handle<Controls::ItemList> _list;
    Handle<ConversationMediaListRow> _rowTemplate;

    std::string _lastConvId;
};

static auto const RegisteredRow = ComponentType::Add<ConversationMediaListRow>("ConversationMediaListRow");
static auto const Registered = ComponentType::Add<ConversationMedia>("ConversationMedia");

}
