/*
 * Checks how templates turn XML into nodes and components: filling fields, resolving references,
 * binding handlers, reporting faults, playing named movements and reloading a changed file. The
 * test components list their fields and handlers in Members and are registered under a tag, which
 * is how the XML reaches them. Most cases define a template in memory, instantiate it below Root
 * or check it, and then compare the result. The last one works with a real file in a temporary
 * folder, and has to put the shared resource folder back when it is done.
 */
#include "Stage/StageTest.h"

#include "Core/TemporaryFolder.h"
#include "Stage/Controls/Control.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Resources.h"
#include "Stage/StateAnimator.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Templates/Template.h"
#include "Stage/Templates/Theme.h"
#include "Stage/Text/Label.h"

#include <doctest/doctest.h>

#include <chrono>
#include <filesystem>
#include <fstream>

using namespace Lark::Stage;

namespace {

class TestCard : public Component {
public:
    // Has a Members table of its own, so a template can write entries as child elements named
    // after the list, like <_entries Kind="2"/>. What is left out there keeps its default, here an
    // empty Title.
    struct Entry {
        int Kind = 0;
        std::string Title;
        static Lark::MemberTable const& Members();
    };

    void OnClick_Choose(int value) { Chosen = value; }

    // Not listed in Members, so a template can't set it. A value other than 0 proves that the
    // handler was called.
    int Chosen = 0;
    int Limit = 0;
    Lark::Handle<Label> _title;
    std::vector<Lark::Handle<Node>> _rows;
    std::vector<Entry> _entries;

    static Lark::MemberTable const& Members();

protected:
    // Records whether the reference was already there when OnCreate ran. Components may rely on
    // that order.
    void OnCreate() override { HadTitleAtCreation = bool(_title); }

public:
    bool HadTitleAtCreation = false;
};

Lark::MemberTable const& TestCard::Entry::Members()
{
    static auto const table = Lark::MemberTable::Of<Entry>({Lark::Field<&Entry::Kind>(), Lark::Field<&Entry::Title>()});
    return table;
}

Lark::MemberTable const& TestCard::Members()
{
    // A single reference is required unless it is marked Optional, and some cases use TestCard
    // without a title. The lists need no such mark: a bare <TestCard/> is accepted and leaves them
    // empty.
    static auto const table = Lark::MemberTable::Of<TestCard>({
        Lark::Field<&TestCard::Limit>(),
        Lark::Field<&TestCard::_title>().Optional(),
        Lark::Field<&TestCard::_rows>(),
        Lark::Field<&TestCard::_entries>(),
        Lark::Handler<&TestCard::OnClick_Choose>(),
    });
    return table;
}

ComponentType const Registered = ComponentType::Add<TestCard>("TestCard");

// Uses its required reference as soon as it is created.
struct TestBadge : Component {
    struct Mark {
        Lark::Handle<Node> Icon;

        static Lark::MemberTable const& Members()
        {
            // Icon isn't optional, so a <Marks/> without it is a fault of its own, told with the
            // line of that element.
            static auto const table = Lark::MemberTable::Of<Mark>({Lark::Field<&Mark::Icon>()});
            return table;
        }
    };

    // Follows Dot without a check, so the reference must be resolved before this is called.
    void OnCreate() override { Dot->SetActive(false); }

    static Lark::MemberTable const& Members()
    {
        // Covers the three sorts of field the fault cases need: a required reference, an optional
        // one and a list whose elements have a required reference themselves.
        static auto const table = Lark::MemberTable::Of<TestBadge>({
            Lark::Field<&TestBadge::Dot>(),
            Lark::Field<&TestBadge::Count>().Optional(),
            Lark::Field<&TestBadge::Marks>(),
        });
        return table;
    }

    Lark::Handle<Node> Dot;
    Lark::Handle<Label> Count;
    std::vector<Mark> Marks;
};

ComponentType const RegisteredBadge = ComponentType::Add<TestBadge>("TestBadge");

namespace Home {

struct Row : Component {};
// The class is called Row in three namespaces, so the registered name has to carry the difference.
ComponentType const Registered = ComponentType::Add<Row>("TestHome.Row");

}

namespace Away {

struct Row : Component {};
ComponentType const Registered = ComponentType::Add<Row>("TestAway.Row");

}

namespace Nowhere {

// Left unregistered on purpose of the case below: it can still be added by code, but has no
// ComponentType.
struct Row : Component {};

}

}

TEST_CASE_FIXTURE(
    StageTest, "Components whose classes have the same name are told apart, also one that no template knows")
{
    CHECK(ComponentType::Of(*Root->AddComponent<Home::Row>()) == ComponentType::Find("TestHome.Row"));
    CHECK(ComponentType::Of(*Root->AddComponent<Away::Row>()) == ComponentType::Find("TestAway.Row"));
    CHECK(ComponentType::Of(*Root->AddComponent<Nowhere::Row>()) == nullptr);
}

TEST_CASE_FIXTURE(StageTest, "A template sets fields, refers to nodes and binds handlers with constants")
{
    // {OnClick} and {Text|none} are filled by whoever uses the template. The part after the bar is
    // the value for when nothing is given, which doesn't happen here since the card passes
    // Text="Go".
    Templates::Define("Test/Button",
        R"(<Node Height="100"><Box/><Button OnClick="{OnClick}"/><Node Name="Label"><Label Text="{Text|none}"/></Node></Node>)");
    // OnClick_Choose(9)" would end a raw string without a delimiter, hence xml. Second gets its
    // text and handler as parameters, while the Override reaches into the used template to change
    // its label.
    Templates::Define("Test/Card", R"xml(
        <Node Left="20" Right="40" Top="10" Height="300">
            <Box Color="CVGREEN 50%" Radius="40" Shadow="card"/>
            <TestCard Limit="7" _title="Title" _rows="First, Second">
                <_entries Kind="-1" Title="ad"/>
                <_entries Kind="2"/>
            </TestCard>
            <Node Name="Title"><Label Style="t3" Text="Hello"/></Node>
            <Node Name="First" Active="false"/>
            <Use Template="Test/Button" Name="Second" Text="Go" OnClick="OnClick_Choose(9)">
                <Override Node="Label"><Label Size="99"/></Override>
            </Use>
        </Node>)xml");
    auto const card = Templates::Instantiate<TestCard>("Test/Card", Root);
    REQUIRE(card);
    CHECK(card->GetNode()->Name() == "Card");
    // The parent is 1080 wide, and 20 on the left and 40 on the right leave 1020.
    CHECK(card->GetNode()->Size() == Vec2{1020, 300});
    // World positions count from the lower edge: 1920 - 10 - 300 = 1610.
    CHECK(card->GetNode()->WorldRect() == Rect{20, 1610, 1020, 300});
    CHECK(card->HadTitleAtCreation);
    CHECK(card->Limit == 7);
    CHECK(card->_title->Text() == "Hello");
    CHECK(card->_title->Style().Size == 46);
    CHECK(card->_entries.size() == 2);
    CHECK(card->_entries[0].Title == "ad");
    REQUIRE(card->_rows.size() == 2);
    // First is written as inactive and is found by _rows all the same.
    CHECK_FALSE(card->_rows[0]->IsSelfActive());
    CHECK(card->GetComponent<Box>()->Color() == Theme::FindColor("CVGREEN")->WithAlpha(0.5f));

    // Text comes from the parameter and the size from the Override, so neither may undo the other.
    auto const label = card->_rows[1]->Find("Label")->GetComponent<Label>();
    CHECK(label->Text() == "Go");
    CHECK(label->Style().Size == 99);
    // The handler belongs to the TestCard on the node above, and the 9 comes from the text of the
    // attribute.
    card->_rows[1]->GetComponent<Button>()->Click();
    CHECK(card->Chosen == 9);
}

TEST_CASE_FIXTURE(StageTest, "A template finds its nodes also where it is used under the name of one of them")
{
    // Title is the name of an inner node here, and the page gives the same name to the root of the
    // template. The reference has to find the inner one, as the root has no Label.
    Templates::Define(
        "Test/Titled", "<Node><TestCard _title='Title'/><Node Name='Title'><Label Text='Inside'/></Node></Node>");
    Templates::Define("Test/Page", "<Node><Use Template='Test/Titled' Name='Title'/></Node>");
    auto const page = Templates::Instantiate("Test/Page", Root);
    auto const card = page->Find("Title")->GetComponent<TestCard>();
    REQUIRE(card->_title);
    CHECK(card->_title->Text() == "Inside");
}

TEST_CASE_FIXTURE(StageTest, "A fault in a template is told with file and line")
{
    // Content is a whole template file and Error the exact message expected for it.
    struct Case {
        char const* Content;
        char const* Error;
    };
    for (auto const& [content, error] : {
             Case{"<Node>\n<Bx/></Node>", "Test/Bad.xml:2: there is no component called Bx"},
             Case{"<Node>\n\n<Box Colour='red'/></Node>", "Test/Bad.xml:3: Box has no Colour"},
             Case{"<Node><Box Color='rot'/></Node>", "Test/Bad.xml:1: Box.Color can't take \"rot\""},
             Case{"<Node><TestCard _title='Nobody'/></Node>",
                 "Test/Bad.xml:1: TestCard._title can't take \"Nobody\": there is no such node"},
             Case{"<Node><TestCard _title='root'/></Node>",
                 "Test/Bad.xml:1: TestCard._title can't take \"root\": that node has no such component"},
             Case{"<Node><Button OnClick='OnClick_Nothing'/></Node>",
                 "Test/Bad.xml:1: Button.OnClick can't take \"OnClick_Nothing\": no component above lists such a "
                 "handler in its Members"},
             Case{"<Node><Use Template='Test/Missing'/></Node>", "Test/Bad.xml:1: there is no template Test/Missing"},
             Case{"<Node><Use Template='Test/Bad'/></Node>", "Test/Bad.xml:1: Test/Bad contains itself"},
             Case{"<Node Lft='3'/>", "Test/Bad.xml:1: a Node has no Lft"},
         }) {
        // The name stays the same for all cases and each definition replaces the one before. The
        // case of a template that contains itself depends on this very name.
        Templates::Define("Test/Bad", content);
        auto const errors = Templates::Check("Test/Bad");
        // One mistake must lead to one message, without others that merely follow from it.
        REQUIRE(errors.size() == 1);
        CHECK(errors[0] == error);
    }
}

TEST_CASE_FIXTURE(StageTest, "A reference that is left out is a fault, unless it is optional")
{
    Templates::Define("Test/Badge", "<Node>\n\n<TestBadge Dot='{Dot}'/></Node>");
    // A std::string rather than a pointer, so that empty() works below and both branches of the
    // comparison are vectors of strings.
    struct Case {
        char const* Content;
        std::string Error;
    };
    // An empty Error means that no fault is expected. Dot may come directly, as a parameter or
    // from a <TestBadge> inside the <Use>, and it counts as missing only when none of these gives
    // it.
    for (auto const& [content, error] : {
             Case{"<Node><TestBadge Dot='.'/></Node>", ""},
             Case{"<Node>\n<TestBadge/></Node>", "Test/Page.xml:2: TestBadge needs Dot"},
             Case{"<Node><TestBadge Dot='.'><Marks Icon='.'/>\n<Marks/></TestBadge></Node>",
                 "Test/Page.xml:2: Marks needs Icon"},
             Case{"<Node><Use Template='Test/Badge' Dot='.'/></Node>", ""},
             Case{"<Node><Use Template='Test/Badge'><TestBadge Dot='.'/></Use></Node>", ""},
             Case{"<Node><Use Template='Test/Badge'/></Node>", "Test/Badge.xml:3: TestBadge needs Dot"},
         }) {
        CAPTURE(std::string(content));
        Templates::Define("Test/Page", content);
        CHECK(Templates::Check("Test/Page") == (error.empty() ? std::vector<std::string>() : std::vector{error}));
    }
    CHECK(Templates::Check("Test/Badge").empty()); // Alone it can't know its parameters.
    // Definitions outlive the fixture, so these are removed by hand.
    Templates::ForgetDefined("Test/Badge");
    Templates::ForgetDefined("Test/Page");
}

TEST_CASE_FIXTURE(StageTest, "Named movements play by name, by flag and tell their end")
{
    // Open is played by its name and Grown through the flag in When. Both take 0.1 seconds, and
    // the end of Open calls the handler of the card beside the animator.
    Templates::Define("Test/Animated", R"xml(
        <Node>
            <TestCard/>
            <StateAnimator>
                <States Name="Open" OnEnd="OnClick_Choose(3)"><Tracks Node="Ball" Property="X" From="10" To="50" Duration="0.1"/></States>
                <States Name="Grown" When="selected"><Tracks Node="Ball" Property="Scale" To="2" Duration="0.1"/></States>
            </StateAnimator>
            <Node Name="Ball" Width="10" Height="10"/>
        </Node>)xml");
    auto const animator = Templates::Instantiate<StateAnimator>("Test/Animated", Root);
    REQUIRE(animator);
    auto const ball = animator->GetNode()->Find("Ball");
    CHECK_FALSE(animator->Play("Nothing"));
    CHECK(animator->Play("Open"));
    // No frame has passed yet: Play puts the ball at From at once, so it can't be seen at its old
    // place.
    CHECK(ball->AnchoredPosition().X == 10);
    // 0.2 seconds are 12 frames, twice what the movement needs, so its end has been reported too.
    Wait(0.2f);
    CHECK(ball->AnchoredPosition().X == 50);
    CHECK(animator->GetComponent<TestCard>()->Chosen == 3);
    animator->SetFlag("selected", true);
    Wait(0.2f);
    CHECK(ball->LocalScale().X == 2);
}

TEST_CASE_FIXTURE(StageTest, "A template that changes on the disk changes what is shown")
{
    namespace fs = std::filesystem;
    Lark::Testing::TemporaryFolder const temporary;
    fs::path const folder(temporary.Path);
    // The time is set by hand, so that two writes in quick succession still differ. The stream is
    // a temporary and is closed at the end of its statement, before the time is set; closing it
    // later could change the time again. Several of the writes below are older than the one
    // before, and these have to count as changes as well.
    auto const write = [&](std::string const& content, int age) {
        std::ofstream(folder / "Live.xml") << content;
        fs::last_write_time(folder / "Live.xml", fs::file_time_type::clock::now() - std::chrono::seconds(age));
    };
    auto const former = Resources::Folder();
    Resources::SetFolder(folder.string());
    write("<Node><Node Name='Title' Height='50'><Label Text='Old'/></Node></Node>", 60);
    auto const root = Templates::Instantiate("Live", Root);
    REQUIRE(root);
    // Nothing was written since the template was read, so there is nothing to reload.
    CHECK_FALSE(Templates::ReloadChanged());

    // Name and offset are set by the program and don't occur in the file. The reload has to leave
    // them alone while it updates the children.
    root->SetName("/live");
    root->SetOffsetMin({0, 150});
    write("<Node><Node Name='Title' Height='70'><Label Text='New'/></Node><Node Name='More'/></Node>", 30);
    CHECK(Templates::ReloadChanged());
    CHECK(root->Name() == "/live");
    CHECK(root->OffsetMin().Y == 150);
    CHECK(root->Find("Title")->GetComponent<Label>()->Text() == "New");
    CHECK(root->Find("Title")->Height() == 70);
    CHECK(root->ChildCount() == 2);

    // What stands in an included template is found again as well, and controls keep their state and its look.
    Templates::Define("Test/Row", "<Node Height='100' Name='Plain'><Node Name='Content'/></Node>");
    write("<Node><Use Template='Test/Row'><Node Name='Inner'><Box/><Toggle Mark='Mark'/><Node "
          "Name='Mark'><Box/></Node></Node></Use></Node>",
        60);
    CHECK(Templates::ReloadChanged());
    // This pointer is used again after the next reload, which therefore has to keep the component
    // instead of building a new one.
    auto const toggle = root->FindDeep("Inner")->GetComponent<Toggle>();
    toggle->SetIsOn(true);
    // The file now says that the mark's box is off, but the toggle is on. After the reload the
    // state of the toggle decides, so the box has to be enabled.
    write("<Node><Use Template='Test/Row'><Node Name='Inner' Height='7'><Box/><Toggle Mark='Mark'/><Node "
          "Name='Mark'><Box Enabled='false'/></Node></Node></Use></Node>",
        90);
    CHECK(Templates::ReloadChanged());
    // A second child would mean that Inner was added anew instead of being recognised. The used
    // node is found as Row, after its template, though Plain is written in it.
    CHECK(root->Find("Row/Content")->ChildCount() == 1);
    CHECK(root->Find("Row/Content/Inner")->Height() == 7);
    CHECK(toggle->Mark->IsEnabled());

    // The mark of a group stays under the one that is on.
    std::string const segments = "<Node Width='400' Height='100'><Box/><ToggleGroup Mark='Mark'/><Node Name='Mark' "
                                 "Width='10'><Box/></Node><Node Left='200' Width='200'><Box/><Toggle IsOn='true' "
                                 "Group='root'/></Node></Node>";
    write(segments, 120);
    CHECK(Templates::ReloadChanged());
    Step(2);
    // The toggle that is on starts at 200 and is 200 wide, so its centre is at 300.
    CHECK(root->Find("Mark")->WorldRect().Center().X == 300);
    // The line break changes the file but not the nodes in it. The reload applies the written
    // width of 10 again, and the group must then move the mark back and widen it to 200.
    write(segments + "\n", 150);
    CHECK(Templates::ReloadChanged());
    Step(2);
    CHECK(root->Find("Mark")->WorldRect().Center().X == 300);
    CHECK(root->Find("Mark")->Width() == 200);
    // The folder is shared by all tests, and the temporary one belongs to this case.
    Resources::SetFolder(former);
}
