#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Lark::Game {

// Writes elements one after another, without any space between them.
class XmlWriter {
public:
    explicit XmlWriter(std::string& text) : _text(text) {}

    void Start(std::string_view name);
    void Attribute(std::string_view name, std::string_view value);
    void Attribute(std::string_view name, int64_t value);
    void Attribute(std::string_view name, int value) { Attribute(name, int64_t(value)); }
    void Attribute(std::string_view name, double value); // With as many digits as it needs to be read back.
    void Content(std::string_view text);
    void End(std::string_view name);

private:
    void Escape(std::string_view text);
    void CloseTag();

    std::string& _text;
    bool _isTagOpen = false;
};

// One section of the game's document, kept as text. Only elements that have changed are written again.
//
// T is the record that an element is written from: a value with `==` and `void AppendToXml(XmlWriter&) const`, which
// writes attributes and children.
template<typename T>
class XmlCacheList {
public:
    // With more changes than this the whole section is written again.
    static constexpr size_t FullReserializeLimit = 100;

    // The names are literals.
    XmlCacheList(std::string_view containerName, std::string_view itemName)
        : _containerName(containerName), _itemName(itemName)
    {
    }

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

    void WriteItem(std::string& text, T const& item) const
    {
        XmlWriter writer(text);
        writer.Start(_itemName);
        item.AppendToXml(writer);
        writer.End(_itemName);
    }

    void Rewrite(std::vector<T> const& items)
    {
        InvalidateCache();
        _xml.append("<").append(_containerName).append(">");
        for (auto const& item : items) {
            size_t const start = _xml.size();
            WriteItem(_xml, item);
            _lengths.push_back(_xml.size() - start);
        }
        _xml.append("</").append(_containerName).append(">");
        _items = items;
    }

    void Update(std::vector<T> const& items)
    {
        std::string element;
        size_t position = _containerName.size() + 2;
        for (size_t i = 0; i < items.size(); ++i) {
            if (i < _items.size() && items[i] == _items[i]) {
                position += _lengths[i];
                continue;
            }
            element.clear();
            WriteItem(element, items[i]);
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

    std::string_view _containerName;
    std::string_view _itemName;
    std::string _xml;
    std::vector<T> _items; // What the elements were written from.
    std::vector<size_t> _lengths; // Of the elements in the text.
};

}
