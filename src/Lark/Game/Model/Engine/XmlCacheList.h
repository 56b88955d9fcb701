#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Scoring/GameDocument.h"

namespace Lark::Game {

// One section of the game's document, kept as text. Only elements that have changed are written again.
//
// T is one of the elements of Scoring/GameDocument.h.
template<typename T>
class XmlCacheList {
public:
    // With more changes than this the whole section is written again.
    static constexpr size_t FullReserializeLimit = 100;

    // The whole section; valid until the next call. Empty without items.
    std::string_view GetXml(std::vector<T> const& items)
    {
        if (items.empty())
            InvalidateCache();
        else if (_items.empty() || CountChanges(items) > FullReserializeLimit)
            Rewrite(items);
        else
            Update(items);
        return _xml;
    }

    void InvalidateCache()
    {
        _xml.clear();
        _items.clear();
        _lengths.clear();
    }

private:
    size_t CountChanges(std::vector<T> const& items) const
    {
        size_t const common = std::min(items.size(), _items.size());
        size_t changes = std::max(items.size(), _items.size()) - common;
        for (size_t i = 0; i < common && changes <= FullReserializeLimit; ++i)
            changes += !(items[i] == _items[i]);
        return changes;
    }

    void Rewrite(std::vector<T> const& items)
    {
        InvalidateCache();
        _xml.append("<").append(T::Section).append(">");
        for (auto const& item : items) {
            size_t const start = _xml.size();
            Scoring::Document::AppendElement(_xml, item);
            _lengths.push_back(_xml.size() - start);
        }
        _xml.append("</").append(T::Section).append(">");
        _items = items;
    }

    void Update(std::vector<T> const& items)
    {
        std::string element;
        size_t position = T::Section.size() + 2;
        for (size_t i = 0; i < items.size(); ++i) {
            if (i < _items.size() && items[i] == _items[i]) {
                position += _lengths[i];
                continue;
            }
            element.clear();
            Scoring::Document::AppendElement(element, items[i]);
            if (i < _items.size()) {
                _xml.replace(position, _lengths[i], element);
                _items[i] = items[i];
                _lengths[i] = element.size();
            } else {
                _xml.insert(position, element);
                _items.push_back(items[i]);
                _lengths.push_back(element.size());
            }
            position += element.size();
        }
        size_t surplus = 0;
        for (size_t i = items.size(); i < _lengths.size(); ++i)
            surplus += _lengths[i];
        _xml.erase(position, surplus);
        _items.resize(items.size());
        _lengths.resize(items.size());
    }

    std::string _xml;
    std::vector<T> _items; // What the elements were written from.
    std::vector<size_t> _lengths; // Of the elements in the text.
};

}
