/*
 * Checks what the renderer really draws by reading back pixels, and when it draws at all. The
 * fixture gives the scene a renderer. Most tests build a few colored boxes or images and compare
 * single pixels through PixelAt, which steps the scene first so that changes take effect. Others
 * capture directly, without a step, to see the state before the next frame.
 */
#include "Stage/StageTest.h"

#include "Stage/Drawing/Atlas.h"
#include "Stage/Drawing/Box.h"
#include "Stage/Drawing/Camera.h"
#include "Stage/Drawing/Image.h"
#include "Stage/Drawing/Renderer.h"
#include "Stage/Text/Label.h"

#include <doctest/doctest.h>

using namespace Lark::Stage;

namespace {

class DrawingTest : public StageTest {
public:
    // TheRenderer is declared further down but is initialized before this body runs.
    DrawingTest() { TheScene.SetRenderer(TheRenderer); }

    Box* AddColor(Node* parent, float x, float y, float width, float height, Color const& color)
    {
        auto const box = AddBox(parent, "Box", x, y, width, height)->AddComponent<Box>();
        box->SetColor(color);
        return box;
    }
    // As the eye sees it: the place is counted from the upper left corner.
    Color32 PixelAt(int x, int y)
    {
        Step();
        auto const picture = TheRenderer->Capture(TheScene);
        // Rows are stored from the top, one after the other. Red is in the lowest byte, so
        // 0xFF0000FF is opaque red and 0xFFFF0000 is blue.
        auto const pixel = picture->Pixels()[std::size_t(y * picture->Width() + x)];
        return {uint8_t(pixel), uint8_t(pixel >> 8), uint8_t(pixel >> 16), uint8_t(pixel >> 24)};
    }

    std::shared_ptr<Renderer> TheRenderer = Renderer::Create({});
};

Color32 const Red{255, 0, 0, 255};
Color32 const Blue{0, 0, 255, 255};
// Also the color of the empty scene, so a white pixel means that nothing was drawn there.
Color32 const White{255, 255, 255, 255};

}

TEST_CASE_FIXTURE(DrawingTest, "Later children cover earlier ones, and an own order beats both")
{
    auto const back = AddColor(Root, 0, 0, 100, 100, Red);
    AddColor(Root, 0, 0, 100, 100, Blue);
    CHECK(PixelAt(50, 50) == Blue);

    auto const canvas = back->GetNode()->AddComponent<Canvas>();
    // The order alone changes nothing; it counts only once the canvas overrides the sorting.
    canvas->SetSortingOrder(1);
    CHECK(PixelAt(50, 50) == Blue);
    canvas->SetOverrideSorting(true);
    CHECK(PixelAt(50, 50) == Red);
    canvas->SetSortingOrder(-1);
    CHECK(PixelAt(50, 50) == Blue);
}

TEST_CASE_FIXTURE(DrawingTest, "Masks cut off what is outside, rounded ones the corners too")
{
    auto const window = AddBox(Root, "Window", 100, 100, 200, 200);
    auto const mask = window->AddComponent<Mask>();
    // The child reaches from 50 to 450 and the window from 100 to 300, so all that is missing
    // between them was cut by the mask.
    AddColor(window, -50, -50, 400, 400, Red);
    CHECK(PixelAt(101, 101) == Red);
    CHECK(PixelAt(99, 200) == White);
    CHECK(PixelAt(301, 200) == White);

    mask->SetRadius(60);
    // The corner's arc has its center at (160, 160). The pixel at (103, 103) is about 81 units
    // from it, more than the radius of 60, so it is cut off. (200, 102) is at the straight part of
    // the edge and stays.
    CHECK(PixelAt(103, 103) == White);
    CHECK(PixelAt(296, 296) == White);
    CHECK(PixelAt(200, 102) == Red);
    CHECK(PixelAt(99, 200) == White);
}

TEST_CASE_FIXTURE(DrawingTest, "Groups fade what is below them, together with the groups above")
{
    auto const outer = AddBox(Root, "Outer", 0, 0, 100, 100);
    auto const inner = AddBox(outer, "Inner", 0, 0, 100, 100);
    outer->AddComponent<CanvasGroup>()->SetAlpha(0.5f);
    inner->AddComponent<CanvasGroup>()->SetAlpha(0.5f);
    AddColor(inner, 0, 0, 100, 100, Color::Black());
    // Both alphas multiply to 0.25, and black at a quarter over white gives 255 * 0.75 = 191. One
    // step is allowed for rounding.
    CHECK(std::abs(PixelAt(50, 50).R - 191) <= 1);
}

TEST_CASE_FIXTURE(DrawingTest, "A disabled canvas hides its subtree")
{
    auto const box = AddColor(Root, 0, 0, 100, 100, Red);
    auto const canvas = box->GetNode()->AddComponent<Canvas>();
    canvas->SetEnabled(false);
    CHECK(PixelAt(50, 50) == White);
    canvas->SetEnabled(true);
    CHECK(PixelAt(50, 50) == Red);
}

TEST_CASE_FIXTURE(DrawingTest, "A raw image shows the part of its texture counted from the lower left corner")
{
    // Two rows: red above blue.
    auto const texture = std::make_shared<Texture>(1, 2, std::vector<uint32_t>{0xFF0000FF, 0xFFFF0000});
    // Smooth filtering would mix the two rows; this way each pixel has exactly one of the two
    // colors.
    texture->Filter = TextureFilter::Point;
    auto const image = AddBox(Root, "Image", 0, 0, 100, 100)->AddComponent<RawImage>();
    image->SetTexture(texture);
    CHECK(PixelAt(50, 10) == Red);
    CHECK(PixelAt(50, 90) == Blue);
    // The lower half of the texture, which is the blue row, now fills the whole image and reaches
    // its top.
    image->SetUvRect({0, 0, 1, 0.5f});
    CHECK(PixelAt(50, 10) == Blue);
}

TEST_CASE_FIXTURE(DrawingTest, "A radial picture fills clockwise from the top")
{
    auto const image = AddBox(Root, "Image", 0, 0, 100, 100)->AddComponent<Image>();
    image->SetColor(Red);
    image->SetFill(FillMethod::Radial);
    // A quarter covers the upper right part only: (75, 25) is inside, while the lower right and
    // the upper left are still empty.
    image->SetFillAmount(0.25f);
    CHECK(PixelAt(75, 25) == Red);
    CHECK(PixelAt(75, 75) == White);
    CHECK(PixelAt(25, 25) == White);
    // An amount above 1 acts as a full circle.
    image->SetFillAmount(3);
    CHECK(PixelAt(25, 25) == Red);
}

TEST_CASE_FIXTURE(DrawingTest, "A frame is drawn only when something has changed")
{
    auto const box = AddColor(Root, 0, 0, 100, 100, Red);
    Step(3);
    auto const drawn = TheScene.DrawnFrames();
    Step(10);
    // Setting the color it already has must not count as a change.
    box->SetColor(Red);
    Step();
    CHECK(TheScene.DrawnFrames() == drawn);
    box->GetNode()->SetAnchoredX(5);
    // One move costs one frame, even though three steps follow.
    Step(3);
    CHECK(TheScene.DrawnFrames() == drawn + 1);
}

TEST_CASE_FIXTURE(DrawingTest, "A capture takes pixels of the screen, and nothing when a part lies outside")
{
    auto const box = AddColor(Root, 10, 20, 30, 40, Red);
    auto const picture = ScreenCapture::Take(box->GetNode());
    REQUIRE(picture);
    CHECK(picture->Size() == Vec2{30, 40});
    CHECK(std::all_of(
        picture->Pixels().begin(), picture->Pixels().end(), [](uint32_t pixel) { return pixel == 0xFF0000FF; }));
    // 7 by 9 gives 63 pixels; index 12 is the sixth pixel in the second row.
    CHECK(ScreenCapture::Resize(*picture, 7, 9)->Pixels()[12] == 0xFF0000FF);
    // One unit beyond the left edge is enough for Take to return nothing rather than a smaller
    // picture.
    box->GetNode()->SetAnchoredX(-1);
    CHECK_FALSE(ScreenCapture::Take(box->GetNode()));

    auto const camera = Node::Create("Main Camera", Root)->AddComponent<Camera>();
    CHECK(Camera::Main() == camera);
    // The screen is 1080 by 1920 with Y upwards, so this point is the middle of its upper edge.
    CHECK(camera->WorldToViewport({540, 1920}) == Vec2{0.5f, 1});
    camera->Target = Texture::CreateTarget(20, 20);
    camera->Only = box->GetNode();
    camera->OrthographicSize = 10;
    // The camera looks at the middle of the box, whose 30 by 40 units fill the view, so even the
    // corner pixel is red. The box still lies partly off the screen, which doesn't matter to a
    // camera with its own target.
    camera->GetNode()->SetWorldPosition(box->GetNode()->WorldRect().Center());
    camera->Render();
    CHECK(ScreenCapture::Read(*camera->Target, {0, 0, 20, 20})->Pixels()[0] == 0xFF0000FF);
}

TEST_CASE_FIXTURE(DrawingTest, "The atlas takes memory only for its used rows, and what is drawn stays as it grows")
{
    AddBox(Root, "Text", 0, 0, 600, 200)->AddComponent<Label>()->SetText("Birdie");
    AddColor(Root, 0, 300, 100, 100, Red);
    Step();
    auto const before = TheRenderer->Capture(TheScene)->Pixels();
    auto const usedRows = [] { return Atlas::FindUsedRows(Atlas::White().Page.get())->Picture->Height(); };
    auto const rows = usedRows();
    CHECK(rows <= 1024);

    std::vector<uint32_t> const pixels(10 * 300, 0xFF00FF00);
    // 300 rows of new pixels make the page grow. No step follows, so the text and the box laid out
    // before must still find their places in the larger atlas.
    Atlas::Add(10, 300, pixels.data());
    CHECK(usedRows() > rows);
    // The second pair of parentheses makes doctest see a plain bool, not two large vectors to take
    // apart.
    CHECK((TheRenderer->Capture(TheScene)->Pixels() == before));
}

TEST_CASE_FIXTURE(DrawingTest, "A large picture has its size at once, and shows when a worker has decoded it")
{
    // Frees a picture that an earlier test may have left decoded, since this test needs to see it
    // before it is ready.
    Sprites::FreeUnused();
    Sprites::Load("dusk");
    SUBCASE("at the first try") {}
    // Shutting the loop down while the picture is loading must not keep it from showing later.
    SUBCASE("after the loop was shut down meanwhile") { Lark::MainLoop::Shutdown(); }
    auto const image = AddBox(Root, "Picture", 0, 0, 100, 100)->AddComponent<Image>();
    image->SetPicture("dusk");
    CHECK(image->GetSprite()->Size == Vec2{1080, 1200});
    // Captured without a step, so the place is still white. The index is that of pixel (50, 50) in
    // rows of 1080.
    CHECK(TheRenderer->Capture(TheScene)->Pixels()[50 * 1080 + 50] == 0xFFFFFFFF);
    // PixelAt steps the scene on each try, which gives the decoded picture a chance to arrive.
    CHECK(WaitUntil([&] { return PixelAt(50, 50) != White; }));
}

TEST_CASE_FIXTURE(DrawingTest, "What is far from the screen costs no triangles until it comes near")
{
    auto const box = AddColor(Root, 0, 0, 100, 100, Red);
    auto const place = box->GetNode()->AnchoredPosition();
    box->GetNode()->SetAnchoredPosition(place - Vec2{0, 5000});
    TheRenderer->Capture(TheScene);
    // An empty mesh shows that the box was skipped before any triangles were made, not merely cut
    // off at the screen's edge.
    CHECK(box->MeshBounds().Width == 0);
    box->GetNode()->SetAnchoredPosition(place);
    CHECK(PixelAt(50, 50) == Red);
}
