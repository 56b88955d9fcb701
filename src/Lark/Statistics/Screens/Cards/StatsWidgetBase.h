#pragma once

#include "Lark/Controls/Layout/IWidget.h"
#include "Lark/Statistics/Model/StatsFilter.h"
#include "Lark/Statistics/Model/StatsList.h"
#include "Lark/Statistics/Model/StatsObject.h"
#include "Stage/Component.h"

#include <cstdint>
#include <optional>

namespace Lark::Ads {
class AdElement;
}

namespace Lark::Stage {
class CanvasGroup;
class Label;
}

namespace Lark::Statistics {

// What a card shows.
struct CardData {
    int64_t UserId = 0;
    StatsListPtr Stats; // May be null. Cards show its overall record.
    StatsDataType DataType = StatsDataType::Profile;
    std::optional<StatsFilter> Filter; // That the list was fetched with.
};

// Base class of the cards of statistics. Their templates use UI/Statistics/Cards/Frame.
class StatsWidgetBase : public Stage::Component, public Controls::IWidget {
public:
    static MemberTable const& Members();

    void Setup(CardData data);
    void Setup(StatsObject const& record); // Without links to rounds.
    void Reset() override { Setup(StatsObject()); }
    void TrackAdImpression() const;

protected:
    CardData const& Data() const { return _data; }
    virtual bool HasData(StatsObject const& record) const = 0;
    virtual void Fill(StatsObject const& record) = 0; // Gets a record without numbers if the card has no data.
    void OpenRound(int64_t roundId) const;

private:
    void Show(StatsObject const& record);
    void SetFilterText();

    Handle<Stage::Label> _filterText;
    Handle<Stage::CanvasGroup> _contentCg;
    Handle<Stage::Node> _emptyChart;
    Handle<Ads::AdElement> _adElement;
    bool _showsAd = false;
    float _emptyContentAlpha = 0.5f;
    CardData _data;
};

}
