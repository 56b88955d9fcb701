/*
 * Builds node trees from XML templates and brings the shown ones up to date when files change
 * while the program runs. A Builder works in two passes: it walks the elements, making or finding
 * nodes and components and noting what to fill, and then Fill settles sizes and sets fields, so
 * that a reference can point to something written further down. Scopes carry the file, the
 * parameters and the root for lookups through both passes, and nodes keep them as their origin for
 * later copies. Loaded files, shown instances and models live in one store.
 */
#include "Stage/Templates/Template.h"

#include "Core/Log.h"
#include "Stage/Controls/Control.h"
#include "Stage/FindAll.h"
#include "Stage/Layout/Fitters.h"
#include "Stage/Layout/LayoutElement.h"
#include "Stage/Layout/LayoutGroups.h"
#include "Stage/Resources.h"
#include "Stage/Scene.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Theme.h"
#include "Stage/Templates/XmlFile.h"

#include <algorithm>
#include <cassert>
#include <charconv>
#include <map>
#include <optional>
#include <set>

namespace Lark::Stage::Templates {

namespace {

// An element has only a few.
class Attributes {
public:
    // Appends without looking for the name. If one name were set twice, Find would go on returning
    // the first value.
    void Set(std::string_view name, std::string value)
    {
        if (_values.empty())
            _values.reserve(4);
        _values.emplace_back(name, std::move(value));
    }

    // Null means that the attribute was not given, which differs from an empty value: ValueOf puts
    // in an empty parameter as it is, but takes the default for a missing one. The pointer holds
    // until the next Set.
    std::string const* Find(std::string_view name) const
    {
        for (auto const& [key, value] : _values) {
            if (key == name)
                return &value;
        }
        return nullptr;
    }

private:
    std::vector<std::pair<std::string, std::string>> _values;
};

// The handle turns null when the node is gone, and by that Instantiate and ReloadChanged know
// which entries to throw out. Name is the template that the node is updated from.
struct Instance {
    Handle<Node> Root;
    std::string Name;
};

struct Store {
    std::map<std::string, XmlFilePtr, std::less<>> Files;
    std::vector<Instance> Instances; // What is shown, for changes while the program runs.
    // One copy for each template name that a field refers to or that Model was asked for. A handle
    // can go null here, and then Model makes the copy anew.
    std::map<std::string, Handle<Node>, std::less<>> Models;
};

Store& GetStore()
{
    static Store store;
    return store;
}

// The store is asked first, so a template given to Define hides a file of the same name. Null
// comes back both when there is no such resource, which adds no error here, and when loading
// fails. A failed load isn't stored, so the next call tries again.
XmlFilePtr GetFile(std::string_view name, std::vector<std::string>& errors)
{
    auto& files = GetStore().Files;
    if (auto const known = files.find(name); known != files.end())
        return known->second;
    auto const path = Resources::Find(std::string(name) + ".xml");
    if (path.empty())
        return nullptr;
    auto const file = XmlFile::Load(std::string(name) + ".xml", path, errors);
    if (file)
        files.emplace(name, file);
    return file;
}

std::string_view Trim(std::string_view text)
{
    auto const start = text.find_first_not_of(" \t\n\r");
    return start == text.npos ? std::string_view() : text.substr(start, text.find_last_not_of(" \t\n\r") - start + 1);
}

// The parts are views into the text, which must outlive them. Empty parts drop out: "a; ;b" gives
// two parts and "" gives none. A missing separator makes the end the size of the text, so start
// then lies one past it and the loop stops.
std::vector<std::string_view> Split(std::string_view text, char separator)
{
    std::vector<std::string_view> parts;
    for (std::size_t start = 0; start <= text.size();) {
        auto const end = std::min(text.find(separator, start), text.size());
        if (auto const part = Trim(text.substr(start, end - start)); !part.empty())
            parts.push_back(part);
        start = end + 1;
    }
    return parts;
}

// A constant argument: 9, 0.5, true, 'text' or text.
Variant ReadConstant(std::string_view text)
{
    text = Trim(text);
    if (text == "true" || text == "false")
        return text == "true";
    // Quotes are looked at before numbers, so '9' stays a text while 9 becomes a number. The size
    // is tested because a single quote mark would otherwise count as both its own beginning and
    // end.
    if (text.size() >= 2 && (text.front() == '\'' || text.front() == '"') && text.back() == text.front())
        return std::string(text.substr(1, text.size() - 2));
    auto const end = text.data() + text.size();
    int64_t whole = 0;
    // The number must use up the whole text. "9" is whole, "9.5" stops at the point and is read as
    // a double below, and "9a" fails both ways and stays text. A whole number too large for
    // int64_t also goes on to the double.
    if (auto const read = std::from_chars(text.data(), end, whole); read.ec == std::errc() && read.ptr == end)
        return whole;
    double real = 0;
    if (auto const read = std::from_chars(text.data(), end, real); read.ec == std::errc() && read.ptr == end)
        return real;
    return std::string(text);
}

// Place reads each of these, so a new one needs a line in both. FillNode and OverrideNode refuse a
// name that isn't listed, before Place could see it; MakeInclude looks here only after the
// parameters of the included template.
constexpr std::string_view NodeAttributes[] = {"Name", "Tag", "Active", "Left", "Right", "Top", "Bottom", "Width",
    "Height", "X", "Y", "AnchorMin", "AnchorMax", "Pivot", "AnchoredPosition", "SizeDelta", "Scale", "Rotation",
    "EulerAngles", "GrowWidth", "GrowHeight"};

bool IsNodeAttribute(std::string_view name)
{
    return std::find(std::begin(NodeAttributes), std::end(NodeAttributes), name) != std::end(NodeAttributes);
}

// Makes nodes and components first and fills their fields when all are there, so that they can refer to each other.
class Builder {
public:
    explicit Builder(std::vector<std::string>& errors) : _errors(errors) {}

    Node* Build(std::string_view name, Node* parent)
    {
        auto const file = GetFile(name, _errors);
        if (!file)
            return nullptr;
        // Nobody includes this template, so it has no parameters: a value that needs one without a
        // default is left out, and its field keeps what it had.
        auto const root = MakeRoot(file, parent, nullptr, {});
        Fill();
        return root;
    }

    // Builds, and also reports the required references that the template leaves out.
    Node* BuildChecked(std::string_view name)
    {
        // Set before Build, because Fill looks at it. Build gets the same pointer from the store,
        // so CheckReferences can tell by comparing pointers whether an element stands in the
        // checked file itself.
        _checked = GetFile(name, _errors);
        return _checked ? Build(name, nullptr) : nullptr;
    }

    bool LacksReferences() const { return _lacksReferences; }

    // Another copy of a part of a template, or of a whole one.
    Node* BuildLike(Node::TemplateOrigin const& origin, Node* parent)
    {
        // A copy, because the nodes of the model still hold the old scope. It shares the file,
        // which keeps the XML that origin.Element points into alive, and has the same parameters.
        // Its Root is emptied below and becomes the new copy, so that references don't lead back
        // into the model.
        auto const scope = std::make_shared<Scope>(*static_cast<Scope const*>(origin.Scope.get()));
        pugi::xml_node const element(static_cast<pugi::xml_node_struct*>(origin.Element));
        // True for an inner node and for one that came through a Use inside a template. Bind then
        // accepts handlers that can't be found yet.
        _isPart = element != scope->File->Document.document_element();
        scope->Root = nullptr;
        Node* root = nullptr;
        if (std::string_view(element.name()) == "Use") {
            root = MakeInclude(scope, element, parent, nullptr);
        } else {
            root = Node::Create("Node", parent);
            scope->Root = root;
            FillNode(scope, element, root);
        }
        Fill();
        return root;
    }

    // Brings a copy that exists up to date. What is no longer in the file stays until the next copy is made.
    // Its name, its place and whether it shows belong to whoever has put it there.
    void Update(Node* root, std::string_view name)
    {
        auto const file = GetFile(name, _errors);
        if (!file)
            return;
        // MakeRoot writes over all of these. The name goes back after Fill, so while the fields
        // are filled the root bears the name of the template, which FindNode accepts as the start
        // of a path.
        auto const ownName = std::string(root->Name());
        bool const isActive = root->IsSelfActive();
        Vec2 const place[] = {
            root->AnchorMin(), root->AnchorMax(), root->Pivot(), root->SizeDelta(), root->AnchoredPosition()};
        auto const scale = root->LocalScale();
        MakeRoot(file, root->Parent(), root, {});
        Fill();
        root->SetName(ownName);
        root->SetAnchors(place[0], place[1]);
        root->SetPivot(place[2]);
        root->SetSizeDelta(place[3]);
        root->SetAnchoredPosition(place[4]);
        root->SetLocalScale(scale);
        root->SetActive(isActive);
    }

    // Works with a filling that has no file, element or root, so Fail puts no place before its
    // messages and FindNode has no tree to search. A component whose type isn't registered is left
    // as it is.
    void Style(Component& component, std::string_view style)
    {
        if (auto const type = ComponentType::Of(component))
            ApplyStyle(
                {std::make_shared<Scope>(), {}, &component, type}, type->Members(), type->ObjectOf(&component), style);
    }

private:
    // The file that an element was written in, and the node that its references are looked up from.
    struct Scope {
        XmlFilePtr File;
        Handle<Node> Root;
        Attributes Parameters;
    };
    using ScopePtr = std::shared_ptr<Scope>;

    // What one element has to say about one component. Fill works these off in the order they were
    // added, so where several have the same Target the later one writes over the earlier. That is
    // how an Override wins over the template it changes. Target is a plain pointer and must live
    // until Fill is done.
    struct Filling {
        ScopePtr Where;
        pugi::xml_node Element;
        Component* Target;
        ComponentType const* Type;
    };

    void Fail(Scope const& scope, pugi::xml_node const& element, std::string const& text)
    {
        _errors.push_back((scope.File ? scope.File->Place(element) + ": " : "") + text);
    }

    Node* MakeRoot(XmlFilePtr const& file, Node* parent, Node* existing, Attributes parameters)
    {
        auto const scope = std::make_shared<Scope>(Scope{file, {}, std::move(parameters)});
        auto const element = file->Document.document_element();
        auto const slash = file->Name.find_last_of('/');
        // Without a folder slash is npos, and adding one wraps to 0. For "Chat/Row.xml" slash is
        // 4, so 12 - 4 - 5 = 3 letters are taken from place 5: "Row". The file's name must
        // therefore end in a suffix of four letters, which GetFile and Define both add.
        auto const name = file->Name.substr(slash + 1, file->Name.size() - 4 - (slash + 1));
        if (std::string_view(element.name()) == "Use") {
            // A template that only varies another one.
            auto const root = MakeInclude(scope, element, parent, existing);
            if (root)
                root->SetName(name);
            return root;
        }
        if (std::string_view(element.name()) != "Node") {
            Fail(*scope, element, "a template begins with a Node");
            return nullptr;
        }
        auto const root = existing ? existing : Node::Create(name, parent);
        // Set before the content is added, because InnerScope takes an empty Root to mean that the
        // template itself begins with a Use.
        scope->Root = root;
        FillNode(scope, element, root);
        // After FillNode, so a Name attribute on the root of a template gives way to the name of
        // the file. A Use that includes the template can still rename it, as MakeInclude calls
        // Place afterwards.
        root->SetName(name);
        return root;
    }

    // Looks for the name where a parameter is used, and tests the letter after it, so that Icon
    // isn't found in "{IconSize}" but is in "{Icon}", "{Icon|none}" and "{Icon?}". The search goes
    // on after a false match.
    static bool HasParameter(std::string_view text, std::string_view name)
    {
        auto const start = "{" + std::string(name);
        for (auto at = text.find(start); at != text.npos; at = text.find(start, at + 1)) {
            auto const end = at + start.size();
            if (end < text.size() && (text[end] == '}' || text[end] == '|' || text[end] == '?'))
                return true;
        }
        return false;
    }

    // With the parameters put in. None when the value needs one that was not given.
    std::optional<std::string> ValueOf(Scope const& scope, std::string_view text)
    {
        if (text.find('{') == text.npos)
            return std::string(text);
        // With Title given as Chat, "{Title|None}!" becomes "Chat!"; without it, "None!". A Title
        // that is given but empty gives "!", not the default. A brace that isn't closed is copied
        // as it stands. One missing parameter without a default makes the whole value none, and
        // callers then skip the attribute.
        std::string result;
        std::size_t at = 0;
        while (true) {
            auto const open = text.find('{', at);
            auto const close = open == text.npos ? open : text.find('}', open);
            if (close == text.npos)
                break;
            result += text.substr(at, open - at);
            auto const inside = text.substr(open + 1, close - open - 1);
            auto const bar = inside.find('|');
            bool const isQuestion = inside.ends_with('?'); // {Icon?} is true when there is one.
            auto const given = scope.Parameters.Find(inside.substr(0, isQuestion ? inside.size() - 1 : bar));
            if (isQuestion)
                result += given && !given->empty() ? "true" : "false";
            else if (given)
                result += *given;
            else if (bar != inside.npos)
                result += inside.substr(bar + 1);
            else
                return std::nullopt;
            at = close + 1;
        }
        return result += text.substr(at);
    }

    void FillNode(ScopePtr const& scope, pugi::xml_node const& element, Node* node)
    {
        Attributes attributes;
        for (auto const& attribute : element.attributes()) {
            if (!IsNodeAttribute(attribute.name()))
                Fail(*scope, element, std::string("a Node has no ") + attribute.name());
            else if (auto value = ValueOf(*scope, attribute.value()))
                attributes.Set(attribute.name(), std::move(*value));
        }
        // The origin shares the scope and with it the file, so the element stays valid even after
        // ReloadChanged has put a newer file into the store. Instantiate makes further copies from
        // it.
        node->SetOrigin({scope, element.internal_object()});
        Place(*scope, element, node, attributes, /*isComplete=*/true);
        AddContent(scope, element, node);
    }

    void AddContent(ScopePtr const& scope, pugi::xml_node const& element, Node* node)
    {
        // Counts nodes alone, as it becomes a sibling index; components between them don't shift
        // it.
        int position = 0;
        for (auto const& child : element.children()) {
            if (child.type() != pugi::node_element)
                continue;
            if (IsNode(child))
                AddNode(scope, child, node, position++);
            else
                AddComponent(scope, child, node);
        }
    }

    static bool IsNode(pugi::xml_node const& element)
    {
        std::string_view const kind = element.name();
        return kind == "Node" || kind == "Use";
    }

    // While the program runs, existing ones are found again by their names, and new ones come to their place.
    void AddNode(ScopePtr const& scope, pugi::xml_node const& element, Node* parent, int position)
    {
        bool const isIncluded = std::string_view(element.name()) == "Use";
        auto name = ValueOf(*scope, element.attribute("Name").value()).value_or("");
        // A Use without a name is sought under the last part of its template's path, because
        // MakeRoot names the node like that: "Chat/Row" gives "Row".
        if (name.empty())
            name = isIncluded ? LastPart(ValueOf(*scope, element.attribute("Template").value()).value_or("")) : "Node";
        // Children with the same name are told apart by their order. When "Row" comes up below one
        // parent for the third time, the count is 2 and FindChild skips two matches.
        auto const existing = IsNew ? nullptr : FindChild(parent, name, _counts[{parent, name}]++);
        auto node = existing;
        if (isIncluded) {
            node = MakeInclude(scope, element, parent, existing);
        } else {
            node = existing ? existing : Node::Create(name, parent);
            FillNode(scope, element, node);
        }
        // In a first build the order of making is already the order in the file. In an update a
        // new node has to be moved between those that were there before.
        if (!IsNew && !existing && node)
            node->SetSiblingIndex(position);
    }

    void AddComponent(ScopePtr const& scope, pugi::xml_node const& element, Node* node)
    {
        auto const type = ComponentType::Find(element.name());
        if (!type) {
            Fail(*scope, element, std::string("there is no component called ") + element.name());
            return;
        }
        Component* component = nullptr;
        if (!IsNew) {
            // Counts like AddNode does, so the second Label of an element finds the second one on
            // the node. The "<" keeps the count apart from that of a child node with the same name
            // in the same map.
            auto skipped = _counts[{node, "<" + std::string(type->Name())}]++;
            for (auto const& existing : node->Components()) {
                if (ComponentType::Of(*existing) == type && skipped-- == 0)
                    component = existing.get();
            }
        }
        if (!component)
            component = node->AddComponent(type->Make());
        assert(ComponentType::Of(*component) == type); // Else its name isn't that of its class.
        _fillings.push_back({scope, element, component, type});
    }

    Node* MakeInclude(ScopePtr const& scope, pugi::xml_node const& element, Node* parent, Node* existing)
    {
        auto const name = ValueOf(*scope, element.attribute("Template").value()).value_or("");
        auto const file = GetFile(name, _errors);
        if (!file) {
            Fail(*scope, element, "there is no template " + name);
            return nullptr;
        }
        if (std::find(_open.begin(), _open.end(), file) != _open.end()) {
            Fail(*scope, element, name + " contains itself");
            return nullptr;
        }
        Attributes own;
        Attributes parameters;
        for (auto const& attribute : element.attributes()) {
            std::string_view const key = attribute.name();
            // The value is worked out with the parameters of the including template. If it needs
            // one that wasn't given, the attribute is left out, and so the included template falls
            // back to its own default.
            auto value = ValueOf(*scope, attribute.value());
            if (key == "Template" || !value)
                continue;
            // A parameter goes before a node attribute of the same name. If the included file
            // contains {Width}, then Width="80" on the Use is put in there and doesn't by itself
            // size the root.
            bool const isParameter = HasParameter(file->Text, key);
            if (isParameter)
                parameters.Set(key, std::move(*value));
            else if (IsNodeAttribute(key))
                own.Set(key, std::move(*value));
            else
                Fail(*scope, element, name + " has no parameter " + std::string(key));
        }
        // The file is listed just while its own content is built. One template may so be used
        // twice side by side, but a Use of it inside its own content is refused instead of nesting
        // without end.
        _open.push_back(file);
        auto const root = MakeRoot(file, parent, existing, std::move(parameters));
        _open.pop_back();
        if (!root)
            return nullptr;
        // Replaces the origin that building the included file gave to the root. A copy of this
        // node is then made from the Use, with its parameters and overrides, and not from the bare
        // template.
        root->SetOrigin({scope, element.internal_object()});
        Place(*scope, element, root, own, /*isComplete=*/false);

        // What stands in a Use goes into the node named Content, if there is one.
        auto const content = root->FindDeep("Content");
        for (auto const& child : element.children()) {
            if (child.type() != pugi::node_element)
                continue;
            if (std::string_view(child.name()) != "Override") {
                // Only nodes move into Content. A component written in the Use goes to the root,
                // where it changes the one of its type or is added.
                OverrideChild(InnerScope(scope, root), child, content && IsNode(child) ? content : root);
                continue;
            }
            std::string_view const path = child.attribute("Node").value();
            // The path is sought from the included root, which also stands for ".". An Override
            // without a path means the root itself.
            auto const target = path.empty() ? root : FindNode(root, root, path);
            if (!target) {
                Fail(*scope, child, name + " has no node " + std::string(path));
                continue;
            }
            OverrideNode(scope, child, target);
        }
        return root;
    }

    // Attributes for the node, components that exist or are added, and further children.
    void OverrideNode(ScopePtr const& scope, pugi::xml_node const& element, Node* node)
    {
        Attributes attributes;
        for (auto const& attribute : element.attributes()) {
            if (std::string_view(attribute.name()) == "Node")
                continue;
            if (!IsNodeAttribute(attribute.name()))
                Fail(*scope, element, std::string("a Node has no ") + attribute.name());
            else if (auto value = ValueOf(*scope, attribute.value()))
                attributes.Set(attribute.name(), std::move(*value));
        }
        // Not complete, so an axis that the Override says nothing about keeps the place that the
        // template gave it.
        Place(*scope, element, node, attributes, /*isComplete=*/false);
        auto const inner = InnerScope(scope, node);
        for (auto const& child : element.children()) {
            if (child.type() == pugi::node_element)
                OverrideChild(inner, child, node);
        }
    }

    // References in a template that only varies another one are looked up in that one.
    static ScopePtr InnerScope(ScopePtr const& scope, Node* root)
    {
        // Root is empty here when the template's own root element is a Use, or when BuildLike
        // copies such an element. A copy gets the new Root, because the scope itself is already
        // held by the origin of the node.
        if (scope->Root)
            return scope;
        auto const inner = std::make_shared<Scope>(*scope);
        inner->Root = root;
        return inner;
    }

    void OverrideChild(ScopePtr const& scope, pugi::xml_node const& element, Node* node)
    {
        if (IsNode(element)) {
            // The position counts only in an update, where a node that is new goes behind the
            // children that are there already.
            AddNode(scope, element, node, node->ChildCount());
            return;
        }
        auto const type = ComponentType::Find(element.name());
        auto const& components = node->Components();
        // The component is filled a second time instead of getting a twin, and the later filling
        // wins. The first one of the exact type is meant, so a second component of that type on
        // the node can't be reached this way. An unknown type matches nothing, and AddComponent
        // reports it.
        auto const existing = std::find_if(components.begin(), components.end(),
            [type](auto const& component) { return type && ComponentType::Of(*component) == type; });
        if (existing != components.end())
            _fillings.push_back({scope, element, existing->get(), type});
        else
            AddComponent(scope, element, node);
    }

    static std::string LastPart(std::string_view path) { return std::string(path.substr(path.find_last_of('/') + 1)); }

    static Node* FindChild(Node* parent, std::string_view name, int skipped)
    {
        for (auto const& child : parent->Children()) {
            if (child->Name() == name && skipped-- == 0)
                return child.get();
        }
        return nullptr;
    }

    // ---- Places

    std::optional<float> Number(
        Scope const& scope, pugi::xml_node const& element, Attributes const& attributes, std::string_view name)
    {
        auto const found = attributes.Find(name);
        if (!found)
            return std::nullopt;
        Vec2 value;
        if (FromText(*found, value))
            return value.X;
        Fail(scope, element, std::string(name) + " is no number: " + *found);
        return std::nullopt;
    }

    template<typename T>
    std::optional<T> Read(
        Scope const& scope, pugi::xml_node const& element, Attributes const& attributes, std::string_view name)
    {
        auto const found = attributes.Find(name);
        T value;
        if (!found)
            return std::nullopt;
        if (FromText(*found, value))
            return value;
        Fail(scope, element, std::string(name) + " has no good value: " + *found);
        return std::nullopt;
    }

    void Place(
        Scope const& scope, pugi::xml_node const& element, Node* node, Attributes const& attributes, bool isComplete)
    {
        auto const number = [&](std::string_view name) { return Number(scope, element, attributes, name); };
        auto const text = [&](std::string_view name) { return attributes.Find(name); };
        if (auto const name = text("Name"); name && !name->empty())
            node->SetName(*name);
        if (auto const tag = text("Tag"))
            node->SetTag(*tag);

        auto min = node->AnchorMin();
        auto max = node->AnchorMax();
        auto pivot = node->Pivot();
        auto position = node->AnchoredPosition();
        auto size = node->SizeDelta();
        auto const givenPivot = Read<Vec2>(scope, element, attributes, "Pivot");
        // Along each axis: a distance from the beginning, from the end, from both, or from the middle. Nothing stretches.
        struct Axis {
            // Start is Left or Bottom, End is Right or Top. Both are measured inwards from their
            // edge, so End enters the sums below with a minus.
            std::optional<float> Start, End, Size, Offset;
        };
        // Width="content" follows what the node contains. Until then it keeps its size.
        auto const isContent = [&](std::string_view name) { return text(name) && *text(name) == "content"; };
        // Found out before number() gets to see the attribute, which would report "content" as no
        // number. The present width or height then stands in as the size.
        bool const fits[] = {isContent("Width"), isContent("Height")};
        Axis const axes[] = {
            {number("Left"), number("Right"), fits[0] ? std::optional(node->Width()) : number("Width"), number("X")},
            {number("Bottom"), number("Top"), fits[1] ? std::optional(node->Height()) : number("Height"), number("Y")}};
        for (int i = 0; i < 2; ++i) {
            auto const& axis = axes[i];
            // For a Use or an Override that gives no distance on this axis. With nothing given at
            // all, the axis is left alone.
            if (!isComplete && !axis.Start && !axis.End && !axis.Offset) {
                if (axis.Size) {
                    // Only another size: the place stays as it is.
                    size[i] = *axis.Size;
                    // Between two separate anchors a size is relative to the parent, so a written
                    // size would mean something else. Both anchors go to the middle to make it the
                    // real one.
                    if (min[i] != max[i]) {
                        min[i] = max[i] = 0.5f;
                        position[i] = 0;
                    }
                }
                continue;
            }
            // A distance from one edge alone moves an included template that has a size of its own.
            bool const keepsSize = !isComplete && min[i] == max[i] && !(axis.Start && axis.End);
            // A Node in a file that gives neither size nor offset on an axis fills its parent
            // there, even with no distance at all. A size wins over stretching: with Left, Right
            // and Width, the place comes from Left, and Right doesn't count.
            bool const isStretched = !axis.Size && !axis.Offset && !keepsSize;
            auto const natural = isStretched || (axis.Start && axis.End) || (!axis.Start && !axis.End) ? 0.5f
                : axis.Start                                                                           ? 0.f
                                                                                                       : 1.f;
            // Needed before the position, which both branches work out from it. Without a written
            // pivot it lies on the edge that the distance is measured from, or in the middle when
            // there is none or both are given.
            pivot[i] = givenPivot ? (*givenPivot)[i] : natural;
            if (isStretched) {
                auto const start = axis.Start.value_or(0);
                auto const end = axis.End.value_or(0);
                min[i] = 0;
                max[i] = 1;
                // Left="10" Right="30" gives a size of -40 and, with the pivot at 0.5, a position
                // of -10. In a parent 200 wide the node is 160 wide and has its middle at 90, so
                // it reaches from 10 to 170.
                size[i] = -start - end;
                position[i] = Lerp(start, -end, pivot[i]);
            } else {
                size[i] = axis.Size.value_or(size[i]);
                auto const anchor = axis.Start ? 0.f : axis.End ? 1.f : 0.5f;
                min[i] = max[i] = anchor;
                auto const inset = axis.Start ? *axis.Start : axis.End ? -*axis.End : axis.Offset.value_or(0);
                // The second term makes up for a pivot that isn't at the anchor. Right="20"
                // Width="100" has anchor and pivot 1 and the position -20. With a written pivot of
                // 0.5 it is -20 + 100 * (0.5 - 1) = -70, and the right edge still lies 20 inside.
                position[i] = inset + size[i] * (pivot[i] - anchor);
            }
        }
        // An axis that the loop left early hasn't taken the written pivot yet.
        if (givenPivot)
            pivot = *givenPivot;
        node->SetPivot(pivot);
        // Written anchors, SizeDelta and AnchoredPosition replace what was worked out above, one
        // by one. The others keep the values from the loop.
        node->SetAnchors(Read<Vec2>(scope, element, attributes, "AnchorMin").value_or(min),
            Read<Vec2>(scope, element, attributes, "AnchorMax").value_or(max));
        node->SetSizeDelta(Read<Vec2>(scope, element, attributes, "SizeDelta").value_or(size));
        node->SetAnchoredPosition(Read<Vec2>(scope, element, attributes, "AnchoredPosition").value_or(position));

        if (auto const scale = Read<Vec3>(scope, element, attributes, "Scale"))
            node->SetLocalScale(*scale);
        if (auto const rotation = number("Rotation"))
            node->SetRotation(*rotation);
        if (auto const angles = Read<Vec3>(scope, element, attributes, "EulerAngles"))
            node->SetEulerAngles(*angles);
        if (auto const active = text("Active")) {
            if (*active != "true" && *active != "false")
                Fail(scope, element, "Active is true or false");
            else
                node->SetActive(*active == "true");
        }

        // The element that includes a template speaks after the template itself.
        auto& sized = _sized[node];
        std::optional<float> const grow[] = {number("GrowWidth"), number("GrowHeight")};
        for (int axis = 0; axis < 2; ++axis) {
            // Place can run several times for one node: for the template, then for the Use around
            // it, then for an Override. A size or "content" replaces the earlier wish for that
            // axis, and what isn't given leaves it as it was.
            if (axes[axis].Size) {
                sized.Size[axis] = fits[axis] ? std::nullopt : axes[axis].Size;
                sized.Fits[axis] = fits[axis];
            }
            sized.Grow[axis] = grow[axis] ? grow[axis] : sized.Grow[axis];
        }
    }

    struct Sized {
        bool Fits[2] = {}; // Follow the content.
        std::optional<float> Size[2] = {}; // Width and height.
        std::optional<float> Grow[2] = {};
    };

    // In a group that gives its children their sizes, a size written in the template is what the child asks for.
    // Across the group's direction a child without one fills the group, unless it says that it doesn't grow.
    void AskForSizes()
    {
        for (auto const& [node, wish] : _sized) {
            for (int axis = 0; axis < 2; ++axis) {
                if (!wish.Fits[axis])
                    continue;
                // Added to the node itself, whether or not its parent is a group. The present size
                // that Place set holds until the fitter does its work.
                auto const fitter = node->GetOrAddComponent<ContentSizeFitter>();
                axis == 0 ? fitter->SetHorizontalFit(FitMode::PreferredSize)
                          : fitter->SetVerticalFit(FitMode::PreferredSize);
            }
            // A node that has no parent yet may come into a group. Without a wish it keeps the size that it was given.
            auto const parent = node->Parent();
            bool const isForGroup = parent ? FindOn<LinearLayoutGroup>(*parent) != nullptr
                                           : wish.Grow[0] || wish.Grow[1]
                    || (!node->LayoutParts().empty() && !node->GetComponent<ContentSizeFitter>());
            if (!isForGroup)
                continue;
            // Components have been added by now but not filled, so a LayoutElement written in the
            // template is found here and its own attributes are set over these values later.
            auto const written = FindOn<LayoutElement>(*node);
            auto const element = written ? written : node->AddComponent<LayoutElement>();
            // In a group, a node with Height="40" and nothing else gets 40 as its least and its
            // preferred height and fills the width. Any size, growth or "content" for the width,
            // even GrowWidth="0", turns the filling off.
            element->SetFillsWidth(!wish.Size[0] && !wish.Grow[0] && !wish.Fits[0]);
            element->SetFillsHeight(!wish.Size[1] && !wish.Grow[1] && !wish.Fits[1]);
            if (auto const width = wish.Size[0]) {
                element->SetMinWidth(*width);
                element->SetPreferredWidth(*width);
            }
            if (auto const height = wish.Size[1]) {
                element->SetMinHeight(*height);
                element->SetPreferredHeight(*height);
            }
            if (wish.Grow[0])
                element->SetFlexibleWidth(*wish.Grow[0]);
            if (wish.Grow[1])
                element->SetFlexibleHeight(*wish.Grow[1]);
        }
        _sized.clear();
    }

    // ---- Fields

    void Fill()
    {
        AskForSizes(); // First, so that a LayoutElement in the template has the last word.
        // A field may need the model of another template, but Model builds that with a Builder of
        // its own, so the list doesn't change during this loop.
        for (auto const& filling : _fillings)
            FillComponent(filling);
        // Before the list is cleared, since CheckComponents works on the same fillings.
        if (_checked)
            CheckComponents();
        _fillings.clear();
    }

    void FillComponent(Filling const& filling)
    {
        auto const members = filling.Type->Members();
        auto const object = filling.Type->ObjectOf(filling.Target);
        // Styles go first and in the order they are named, so a later style wins over an earlier
        // one and an attribute of the element wins over both. A style name that needs a missing
        // parameter counts as no style.
        if (auto const style = filling.Element.attribute("Style"); !style.empty()) {
            auto const names = ValueOf(*filling.Where, style.value()).value_or("");
            for (auto const part : Split(names, ' '))
                ApplyStyle(filling, members, object, part);
        }
        for (auto const& attribute : filling.Element.attributes()) {
            if (std::string_view(attribute.name()) == "Style")
                continue;
            if (auto const value = ValueOf(*filling.Where, attribute.value()))
                SetField(filling, members, object, attribute.name(), *value);
        }
        // Records and lists of records: a child element for each, called like the field.
        for (auto const& child : filling.Element.children()) {
            if (child.type() == pugi::node_element)
                SetRecord(filling, members, object, child);
        }
    }

    void ApplyStyle(Filling const& filling, MemberTable const* members, void* object, std::string_view name)
    {
        auto const style = Theme::FindStyle(filling.Type->Name(), name);
        if (!style) {
            Fail(*filling.Where, filling.Element,
                "the theme has no style " + std::string(name) + " for " + std::string(filling.Type->Name()));
            return;
        }
        // A style may build on others through its own Style attribute. That one is applied where
        // it stands, so attributes written before it can be overwritten by the other style. Values
        // are taken as they are, without parameters.
        for (auto const& attribute : style.attributes()) {
            if (std::string_view(attribute.name()) == "Style") {
                for (auto const part : Split(attribute.value(), ' '))
                    ApplyStyle(filling, members, object, part);
            } else {
                SetField(filling, members, object, attribute.name(), attribute.value());
            }
        }
    }

    void SetField(Filling const& filling, MemberTable const* members, void* object, std::string_view name,
        std::string const& text)
    {
        auto const fail = [&](std::string const& message) { Fail(*filling.Where, filling.Element, message); };
        // Handled before the table is asked, so it works for a component that has no Members. Any
        // text except "false" enables.
        if (name == "Enabled") {
            filling.Target->SetEnabled(text != "false");
            return;
        }
        auto const member = members ? members->Find(name) : nullptr;
        if (!member || !member->CanSet()) {
            fail(std::string(filling.Type->Name()) + " has no " + std::string(name));
            return;
        }
        Change(*member, object, [&](void* value) {
            // Store gives a reason only for references and handlers. Without this, the message for
            // a bad number could end in the reason of an earlier field.
            _reason.clear();
            if (!Store(filling, member->Type(), value, text))
                fail(std::string(filling.Type->Name()) + "." + std::string(name) + " can't take \"" + text + "\""
                    + _reason);
        });
    }

    // A property gets a new value through its setter.
    template<typename Fn>
    static void Change(Member const& member, void* object, Fn const& change)
    {
        // A plain field is changed where it lies. A property has no place, so a fresh value is
        // made, changed, handed to the setter and deleted; the change doesn't get to see the
        // property's old value.
        if (auto const place = member.Place(object)) {
            change(place);
            return;
        }
        auto const access = member.Property();
        auto const value = access->New();
        change(value);
        access->Set(member.Owner(object), value);
        access->Delete(value);
    }

    bool Store(Filling const& filling, ValueType const& type, void* value, std::string const& text)
    {
        if (type.IsScalar())
            return StoreScalar(type, value, Scalar(std::string_view(text)));
        // The holder makes room for its item, and the text is then stored as if the field were of
        // the item's type.
        if (type.Kind == ValueKind::Optional) {
            auto const& holder = static_cast<HolderType const&>(type);
            return Store(filling, *holder.Item, holder.Fill(value), text);
        }
        if (type.Kind == ValueKind::List) {
            auto const& list = static_cast<ListType const&>(type);
            // The text replaces the whole list. "1, 2,,3" gives three items, as Split drops the
            // empty one. When an item fails, those before it stay in the list.
            list.Clear(value);
            for (auto const& part : Split(text, ',')) {
                if (!Store(filling, *list.Item, list.Append(value), std::string(part)))
                    return false;
            }
            return true;
        }
        // What is left must be a reference or an event. The casts below rely on it that each type
        // of kind Foreign is a TemplateFieldType.
        if (type.Kind != ValueKind::Foreign)
            return false;
        if (static_cast<TemplateFieldType const&>(type).What == TemplateFieldType::Sort::Event)
            return Bind(filling, static_cast<EventType const&>(type), value, text);
        auto const& reference = static_cast<ReferenceType const&>(type);
        if (text == "above") {
            // The nearest one above that has what the field wants. A copy that stands alone has none.
            auto above = filling.Target->GetNode()->Parent();
            // For a Handle<Node> the parent is taken at once; for a component the search goes up
            // until a node has one. When none does, the field is left as it was and no error is
            // reported.
            while (above && !reference.Assign(value, above))
                above = above->Parent();
            return true;
        }
        // A name that came as a parameter is one of the template around this one.
        auto root = filling.Where->Root.Get();
        auto node = FindNode(root, filling.Target->GetNode(), text);
        // A path such as "Chat/Row" that isn't found in the template but names another one is
        // taken as that template at once. Otherwise a node further up that happens to match the
        // path would be taken instead.
        bool const isTemplatePath = !node && text.find('/') != text.npos && Exists(text);
        // Goes up from the root of the template, one parent at a time, until the name is found
        // below one of them. The own node stays the same, so "." and ".." keep their meaning.
        while (!node && !isTemplatePath && root && (root = root->Parent()))
            node = FindNode(root, filling.Target->GetNode(), text);
        // When no node fits, the name may be that of a template. The field then points to its
        // hidden model, from which code can make copies. A node in the tree goes before a template
        // of the same name.
        if (!node && Exists(text))
            node = Model(text);
        if (node && reference.Assign(value, node))
            return true;
        _reason = node ? ": that node has no such component" : ": there is no such node";
        return false;
    }

    void SetRecord(Filling const& filling, MemberTable const* members, void* object, pugi::xml_node const& element)
    {
        auto const member = members ? members->Find(element.name()) : nullptr;
        if (!member || !member->CanSet()) {
            Fail(*filling.Where, element, std::string(filling.Type->Name()) + " has no " + element.name());
            return;
        }
        // Null for a property, which has no place of its own. It is then reported below as no
        // record.
        auto const place = member->Place(object);
        auto type = &member->Type();
        auto value = place;
        if (value && type->Kind == ValueKind::List) {
            auto const& list = static_cast<ListType const&>(*type);
            // The first element of a name begins the list anew.
            if (element.previous_sibling(element.name()).empty())
                list.Clear(value);
            // From here on type and value mean the new item and no longer the list. The pointer is
            // used only until the next item is appended.
            type = list.Item;
            value = list.Append(value);
        }
        // Goes through holders within holders, making the item in each, until it comes to the
        // record itself.
        while (value && (type->Kind == ValueKind::Optional || type->Kind == ValueKind::Pointer)) {
            auto const& holder = static_cast<HolderType const&>(*type);
            value = holder.Fill(value);
            type = holder.Item;
        }
        if (!value || type->Kind != ValueKind::Object) {
            Fail(*filling.Where, element, std::string(element.name()) + " is no record");
            return;
        }
        auto const& fields = static_cast<ObjectType const&>(*type).Members();
        // Only the element changes, so that messages and checks point at the child. The target
        // stays the component, and references inside the record are looked up from its node.
        auto inner = filling;
        inner.Element = element;
        if (_checked)
            CheckReferences(fields, {inner});
        for (auto const& attribute : element.attributes()) {
            if (auto const text = ValueOf(*filling.Where, attribute.value()))
                SetField(inner, &fields, value, attribute.name(), *text);
        }
        for (auto const& child : element.children()) {
            if (child.type() == pugi::node_element)
                SetRecord(inner, &fields, value, child);
        }
    }

    // ---- References

    // A component has several fillings where the templates that use its own override it.
    void CheckComponents()
    {
        std::map<Component*, std::vector<Filling>> byComponent;
        for (auto const& filling : _fillings)
            byComponent[filling.Target].push_back(filling);
        for (auto const& filling : _fillings) {
            // Taking the group out of the map makes the first filling of a component check them
            // together, and later ones find nothing. Going over the list instead of the map keeps
            // the errors in the order of the file and not of the addresses.
            auto const own = byComponent.extract(filling.Target);
            if (own && filling.Type->Members())
                CheckReferences(*filling.Type->Members(), own.mapped());
        }
    }

    void CheckReferences(MemberTable const& members, std::vector<Filling> const& fillings)
    {
        for (auto const& member : members) {
            if (!IsRequiredReference(member))
                continue;
            auto const name = std::string(member.Name());
            // An attribute that is there but needs a missing parameter doesn't count as set. It is
            // enough that one of the fillings sets the reference, be it the template or an
            // Override.
            auto const sets = [&](Filling const& filling) {
                auto const attribute = filling.Element.attribute(name.c_str());
                return attribute && ValueOf(*filling.Where, attribute.value());
            };
            if (std::ranges::any_of(fillings, sets))
                continue;
            // Set even where no error follows, because the built node lacks the reference all the
            // same, and Check must know that.
            _lacksReferences = true;
            // The parameters of the checked template itself are given by those who use it.
            auto const passesOn = [&](Filling const& filling) {
                // In the checked file, _icon="{Icon}" without a given Icon is no error. In an
                // included file it is one, since the checked template should have passed the
                // parameter on.
                return filling.Where->File == _checked && filling.Element.attribute(name.c_str());
            };
            if (std::ranges::none_of(fillings, passesOn)) {
                auto const& first = fillings.front();
                Fail(*first.Where, first.Element, std::string(first.Element.name()) + " needs " + name);
            }
        }
    }

    static bool IsRequiredReference(Member const& member)
    {
        // The kind is tested before the cast, as only Foreign types are TemplateFieldTypes. A list
        // of references has the kind List and is thus not required. The comparison relies on the
        // order of Member::Sort.
        return member.GetSort() <= Member::Sort::Property && member.CanSet() && !member.IsOptional()
            && member.Type().Kind == ValueKind::Foreign
            && static_cast<TemplateFieldType const&>(member.Type()).What == TemplateFieldType::Sort::Reference;
    }

    // "." is the own node, ".." its parent, "root" the template's; else a name anywhere in the template, or a path from there.
    static Node* FindNode(Node* root, Node* own, std::string_view path)
    {
        path = Trim(path);
        auto const slash = path.find('/');
        auto const first = path.substr(0, slash);
        if (!root)
            return nullptr;
        // Just the first part of a path is sought at any depth; the rest is followed from there.
        // "Header/Title" finds the first Header anywhere below the root and then looks for Title
        // from it.
        auto start = first == "." ? own
            : first == ".."       ? own->Parent()
            : first == "root"     ? root
                                  : root->FindDeep(first);
        if (!start && first == root->Name()) // Last, as whoever uses the template may have named it like a node inside.
            start = root;
        if (!start || slash == path.npos)
            return start;
        return start->Find(path.substr(slash + 1));
    }

    // Both pointers are plain. Bind therefore names Owner to the event as the owner of the
    // callback, beside the callback that holds the receiver.
    struct Receiver {
        Component* Owner = nullptr;
        Member const* Method = nullptr;

        void Call(Variant const& argument, Handle<Component> const& sender) const
        {
            auto const object = ComponentType::Of(*Owner)->ObjectOf(Owner);
            // Stays completed unless the handler puts a task of its own there, so a button isn't
            // kept busy by a handler that has nothing to wait for.
            auto work = Task<>::Completed();
            // A handler without a parameter gets an empty argument, so it can be bound to an event
            // that has a value.
            if (!Method->Call(object, Method->Argument() ? argument : Variant(), &work))
                Log::Error("The handler " + std::string(Method->Name()) + " can't take " + Lark::ToText(argument));
            // The sender is a handle because the handler may have destroyed it. The cast then gets
            // null and the step is skipped, as it is for senders that aren't buttons.
            if (auto const button = dynamic_cast<Button*>(sender.Get()))
                button->BusyUntil(work);
        }
    };

    // Begins with the node itself, so a component beside the sender is found before one further
    // up. The sender is passed over, since its own handler of that name isn't meant. A null node
    // gives an empty receiver, which callers see by its Method.
    static Receiver FindHandler(Node* node, std::string_view name, bool looksAbove, Component const* sender)
    {
        for (; node; node = looksAbove ? node->Parent() : nullptr) {
            for (auto const& component : node->Components()) {
                auto const type = component.get() == sender ? nullptr : ComponentType::Of(*component);
                if (auto const handler = type && type->Members() ? type->Members()->FindHandler(name) : nullptr)
                    return {component.get(), handler};
            }
        }
        return {};
    }

    // "Handler", "Handler(argument)" or "Node.Handler(argument)"; several are parted by semicolons.
    // Without a node the nearest component above that has the handler gets the call.
    bool Bind(Filling const& filling, EventType const& type, void* event, std::string_view text)
    {
        // What an earlier filling or an earlier build bound is dropped, so an Override replaces
        // the handlers and an update doesn't bind them twice.
        type.Unbind(event);
        for (auto const& call : Split(text, ';')) {
            auto const open = call.find('(');
            auto path = Trim(call.substr(0, open));
            // Empty brackets count as no argument, and the handler then gets the value of the
            // event. In "Panel.Close(2)" open is 11 and the size 14, so one letter from place 12
            // is read: 2.
            bool const hasArgument =
                open != call.npos && call.back() == ')' && !Trim(call.substr(open + 1, call.size() - open - 2)).empty();
            auto const dot = path.find_last_of('.');
            Node* node = filling.Target->GetNode();
            // The last dot parts the node from the handler, as a path may have dots itself:
            // "..Close" means Close on the own node, and "...Close" on its parent. With a named
            // node nothing above it is searched.
            bool const isNamed = dot != path.npos && dot > 0;
            if (isNamed) {
                node = FindNode(filling.Where->Root.Get(), node, path.substr(0, dot));
                path = path.substr(dot + 1);
            }
            auto const constant = hasArgument ? ReadConstant(call.substr(open + 1, call.size() - open - 2)) : Variant();
            auto const receiver = FindHandler(node, path, !isNamed, filling.Target);
            if (receiver.Method) {
                Handle<Component> const sender(filling.Target);
                // A written argument is read once, here, and goes to the handler at each call in
                // place of the value of the event.
                type.Bind(event, receiver.Owner, [receiver, sender, hasArgument, constant](Variant const& value) {
                    receiver.Call(hasArgument ? constant : value, sender);
                });
            } else if (_isPart && !isNamed) {
                // The copy of a part learns only later what it will stand in.
                type.Bind(event, filling.Target,
                    [target = filling.Target, hasArgument, constant, name = std::string(path)](Variant const& value) {
                        if (auto const found = FindHandler(target->GetNode(), name, /*looksAbove=*/true, target);
                            found.Method)
                            found.Call(hasArgument ? constant : value, Handle<Component>(target));
                        else
                            Log::Error("Nothing above " + target->GetNode()->Path() + " handles " + name);
                    });
            } else {
                _reason = ": no component above lists such a handler in its Members";
                return false;
            }
        }
        return true;
    }

    // Belongs to the caller and must outlive the Builder. Errors are gathered and don't stop the
    // build, so one run can report several.
    std::vector<std::string>& _errors;
    std::string _reason; // Why a reference leads nowhere.
    std::vector<Filling> _fillings;
    std::map<Node*, Sized> _sized;
    // Not cleared between builds, and neither are _checked and _isPart, so a Builder is meant for
    // a single build or update.
    std::map<std::pair<Node*, std::string>, int> _counts; // How many of a kind were found again below a node.
    std::vector<XmlFilePtr> _open; // Against templates that contain themselves.
    XmlFilePtr _checked; // Set while a template is checked for missing references.
    bool _lacksReferences = false;
    bool _isPart = false; // What is built is a copy of an inner node.

public:
    // Must be set to false before Update. Otherwise the nodes and components of the file would be
    // added once more beside the existing ones.
    bool IsNew = true;
};

Node* Make(std::string_view name, Node* parent, std::vector<std::string>& errors)
{
    // Lives until the build has returned, so fields are filled before it ends. Without a parent
    // the current scene is used.
    Building const building(parent ? parent->GetScene() : Scene::Current());
    return Builder(errors).Build(name, parent);
}

}

Node* Instantiate(std::string_view name, Node* parent)
{
    std::vector<std::string> errors;
    auto const node = Make(name, parent, errors);
    for (auto const& error : errors)
        Log::Error(error);
    if (!node) {
        Log::Error("There is no template " + std::string(name));
        return nullptr;
    }
    auto& instances = GetStore().Instances;
    // Dead entries are thrown out when the list has 63, 127 and so on, which keeps it from growing
    // without going through it at each call.
    if (instances.size() % 64 == 63)
        std::erase_if(instances, [](Instance const& instance) { return !instance.Root; });
    instances.push_back({node, std::string(name)});
    return node;
}

Node* Instantiate(Node const* model, Node* parent)
{
    // A node made by code has no element in its origin, so there is nothing to build from.
    if (!model || !model->Origin().Element) {
        Log::Error(
            (model ? model->Path() : "A missing node") + " was not made from a template, so there are no copies of it");
        return nullptr;
    }
    std::vector<std::string> errors;
    Building const building(parent ? parent->GetScene() : Scene::Current());
    // Such a copy isn't entered among the instances, so ReloadChanged doesn't update it as one of
    // its own.
    auto const copy = Builder(errors).BuildLike(model->Origin(), parent);
    for (auto const& error : errors)
        Log::Error(error);
    if (copy) {
        // The build names the copy as the file does. The model may have been renamed, shown or
        // hidden since, and the copy follows it in that.
        copy->SetName(model->Name());
        copy->SetActive(model->IsSelfActive());
    }
    return copy;
}

Node* Model(std::string_view name)
{
    auto& models = GetStore().Models;
    // The handle is tested as well, because the model goes when its node is destroyed. The entry
    // is then replaced below.
    if (auto const known = models.find(name); known != models.end() && known->second)
        return known->second.Get();
    if (!Exists(name))
        return nullptr;
    auto& scene = Scene::Current();
    auto home = scene.Find("Templates");
    if (!home) {
        home = Node::Create("Templates");
        // Inactive, so that the models below it don't show.
        home->SetActive(false);
    }
    Building building(scene);
    auto const model = Instantiate(name, home);
    // Has to be called before building goes out of scope at the end of the function.
    building.KeepAsModel();
    models.insert_or_assign(std::string(name), model);
    return model;
}

bool Exists(std::string_view name)
{
    // True also for a file that turns out to be unreadable, as nothing is loaded here.
    return GetStore().Files.contains(name) || !Resources::Find(std::string(name) + ".xml").empty();
}

std::vector<std::string> Names()
{
    std::vector<std::string> names;
    for (auto const& file : Resources::List("", ".xml")) {
        // Errors are dropped here. A file that can't be loaded counts as a Node and is listed, so
        // that Check on that name can report what is wrong.
        std::vector<std::string> errors;
        auto const name = file.substr(0, file.size() - 4);
        auto const loaded = GetFile(name, errors);
        // Other data lies in XML files too.
        std::string_view const root = loaded ? loaded->Document.document_element().name() : "Node";
        if (root == "Node" || root == "Use")
            names.push_back(name);
    }
    return names;
}

std::vector<std::string> Check(std::string_view name)
{
    std::vector<std::string> errors;
    Node* node = nullptr;
    {
        Building building(Scene::Current());
        Builder builder(errors);
        node = builder.BuildChecked(name);
        if (!errors.empty() || builder.LacksReferences())
            building.KeepAsModel(); // Its components would follow the references that they lack.
    }
    // Outside the block, so the building is over before the node is destroyed. A missing node
    // without errors means that there was no such file.
    if (node)
        node->DestroyNow();
    else if (errors.empty())
        errors.push_back("There is no template " + std::string(name));
    return errors;
}

void Define(std::string name, std::string content)
{
    std::vector<std::string> errors;
    // The suffix is added because MakeRoot cuts four letters off the file's name. Content that
    // can't be parsed leaves an earlier definition in place.
    auto const file = XmlFile::Parse(name + ".xml", std::move(content), errors);
    for (auto const& error : errors)
        Log::Error(error);
    if (file)
        GetStore().Files[std::move(name)] = file;
}

// The next build looks among the resources again. Nodes made before keep the old file through
// their origins.
void ForgetDefined(std::string const& name) { GetStore().Files.erase(name); }

void ApplyStyle(Component& component, std::string_view style)
{
    std::vector<std::string> errors;
    Builder(errors).Style(component, style);
    for (auto const& error : errors)
        Log::Error(error);
}

bool ReloadChanged()
{
    auto& store = GetStore();
    bool hasChanged = false;
    if (Theme::HasChanged()) {
        for (auto const& error : Theme::Load())
            Log::Error(error);
        hasChanged = true;
    }
    std::vector<std::string> errors;
    for (auto& [name, file] : store.Files) {
        if (!file->HasChanged())
            continue;
        // A file that can't be read, perhaps because it is only half saved, leaves the old one in
        // use, and the errors are logged at the end.
        if (auto const changed = XmlFile::Load(file->Name, file->Path, errors)) {
            file = changed;
            hasChanged = true;
        }
    }
    if (hasChanged) {
        std::erase_if(store.Instances, [](Instance const& instance) { return !instance.Root; });
        // A copy, because an update may need a new model, and Instantiate then adds to the store's
        // list and may remove entries from it. Each root is tested again in the loop, as an
        // earlier update may have destroyed it.
        auto const instances = store.Instances;
        for (auto const& instance : instances) {
            if (!instance.Root)
                continue;
            Building const building(instance.Root->GetScene());
            // Every living instance is updated, not just those named after a changed file, since a
            // template may include the changed one or use the theme.
            Builder builder(errors);
            builder.IsNew = false;
            builder.Update(instance.Root.Get(), instance.Name);
            // The looks of their states were written over.
            auto const restart = [](auto const& components) {
                for (auto const component : components) {
                    // A control that is disabled stays so; switching it off and on would enable
                    // it.
                    if (component->IsEnabled()) {
                        component->SetEnabled(false);
                        component->SetEnabled(true);
                    }
                }
            };
            restart(instance.Root->GetComponentsInChildren<Control>(/*includesInactive=*/true));
            restart(instance.Root->GetComponentsInChildren<ToggleGroup>(/*includesInactive=*/true));
        }
    }
    for (auto const& error : errors)
        Log::Error(error);
    return hasChanged;
}

}
