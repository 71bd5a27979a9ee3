#include "engine/screen/ScreenDrawing.h"

#include <gmock/gmock.h>

#include "engine/content/Build.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/GlyphAtlas.h"
#include "engine/view/Camera.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct DrawingTest : testing::Test {
  DrawingTest() {
    Display::SetSize(1000, 500);
    canvas = SceneObject::New("Canvas")->Add<Canvas>();
    picture = SceneObject::New("Picture", &canvas->Owner())->Add<Picture>();
    picture->Place().SetSizeDelta({40, 20});
  }
  static const ScreenDrawing& Draw() { return *ScreenDrawing::All().at(0); }
  // Returns the rectangles of the picture, relative to its lower left corner.
  std::vector<Rect> Pieces() {
    std::vector<Rect> pieces;
    const std::vector<ScreenVertex>& vertices = picture->Vertices();
    const Vector2 corner = picture->Place().Area().Min();
    for (size_t i = 0; i + 3 < vertices.size(); i += 4) {
      pieces.push_back(Rect::FromCorners(vertices[i].at.XY() - corner, vertices[i + 2].at.XY() - corner));
    }
    return pieces;
  }

  // Returns for each letter the sum of its pixels in the glyph atlas along its vertical centre line.
  static std::vector<int> Ink(const ScreenDrawing& a_drawing) {
    std::vector<int> inks;
    for (const ScreenRun& run : a_drawing.runs) {
      for (uint32_t i = run.firstIndex; run.glyphs && i < run.firstIndex + run.indexCount; i += 6) {
        const ScreenVertex* letter = &a_drawing.vertices[a_drawing.indices[i]];
        const auto width = static_cast<float>(run.glyphs->width);
        const auto height = static_cast<float>(run.glyphs->height);
        const int x = static_cast<int>((letter[0].uv.x + letter[2].uv.x) / 2 * width);
        int ink = 0;
        for (int y = static_cast<int>(letter[0].uv.y * height); y < static_cast<int>(letter[2].uv.y * height); ++y) {
          ink += run.glyphs->pixels[static_cast<size_t>(y * run.glyphs->width + x)];
        }
        inks.push_back(ink);
      }
    }
    return inks;
  }

  Canvas* canvas;
  Picture* picture;
};

TEST_F(DrawingTest, JoinsSimilarVisualsAndRedrawsOnlyChanges) {
  picture->SetColor({1, 0.5f, 0, 1});
  picture->Place().SetAt({100, 0});
  SceneObject::New("Second", &canvas->Owner())->Add<Picture>();
  Label* label = SceneObject::New("Text", &canvas->Owner())->Add<Label>();
  label->SetText("a b");
  const uint32_t change = Draw().change;
  const ScreenDrawing& drawing = Draw();
  EXPECT_EQ(drawing.change, change);
  EXPECT_EQ(drawing.vertices[0].at, Vector3(80, -10, 0));
  EXPECT_EQ(drawing.vertices[0].color, Color32(255, 128, 0, 255));
  EXPECT_EQ(drawing.toWorld.Point({0, 0, 0}), Vector3(500, 250, 0));
  ASSERT_EQ(drawing.runs.size(), 2u);
  EXPECT_EQ(drawing.runs[0].indexCount, 12u);
  EXPECT_EQ(drawing.runs[1].indexCount, 12u);  // the space has no triangles
  ASSERT_TRUE(drawing.runs[1].glyphs);

  EXPECT_THAT(Ink(drawing), testing::Each(testing::Gt(255)));

  label->Owner().SetActive(false);
  EXPECT_NE(Draw().change, change);
  EXPECT_EQ(Draw().runs.size(), 1u);
}

TEST_F(DrawingTest, SkipsTransparentVisuals) {
  picture->SetColor({0, 0, 0, 0});
  Picture* shown = SceneObject::New("Shown", &canvas->Owner())->Add<Picture>();
  EXPECT_EQ(Draw().vertices.size(), 4u);
  shown->SetColor({1, 1, 1, 0.001f});
  EXPECT_TRUE(Draw().runs.empty());
  picture->SetColor({0, 0, 0, 0.5f});
  EXPECT_EQ(Draw().runs.size(), 1u);
}

TEST_F(DrawingTest, ReportsChangeWhenLayersMove) {
  Picture* upper = SceneObject::New("Upper", &canvas->Owner())->Add<Picture>();
  Canvas::Raise(picture->Owner(), 1);
  Canvas::Raise(upper->Owner(), 2);
  picture->Owner().SetActive(false);
  const uint32_t change = ScreenDrawing::All().back()->change;
  picture->Owner().SetActive(true);
  upper->SetColor({1, 0, 0, 1});
  EXPECT_NE(ScreenDrawing::All().back()->change, change);
}

TEST_F(DrawingTest, DrawsPictureRelativeToPivot) {
  const Rect whole(0, 0, 40, 20);
  EXPECT_THAT(Pieces(), ElementsAre(whole));
  picture->Place().SetPivot({0, 1});
  EXPECT_THAT(Pieces(), ElementsAre(whole));
}

TEST_F(DrawingTest, DoesNotRedrawIdleCanvas) {
  canvas->Owner().Add<ScreenScale>()->SetMatch(0.5f);
  Camera* camera = SceneObject::New("Eye")->Add<Camera>();
  camera->Owner().SetPosition({1.1f, 2.3f, 0.7f});
  camera->Owner().SetAngles({10, 20, 30});
  for (Camera* from : {static_cast<Camera*>(nullptr), camera}) {
    canvas->SetCamera(from);
    FrameLoop::Step(0.02f);
    const uint32_t change = Draw().change;
    for (int i = 0; i < 3; ++i) {
      FrameLoop::Step(0.02f);
      EXPECT_EQ(Draw().change, change);
    }
  }
}

TEST_F(DrawingTest, UpdatesLettersWhenAtlasGrows) {
  Label* small = SceneObject::New("Small", &canvas->Owner())->Add<Label>();
  small->SetText("small");
  Draw();
  Label* large = SceneObject::New("Large", &canvas->Owner())->Add<Label>();
  large->SetWraps(false);
  large->SetSize(150);
  large->SetText("ABCDEFGHIKMRSTXYZ");
  const std::vector<int> inks = Ink(Draw());
  EXPECT_EQ(inks.size(), 5u + 17);
  EXPECT_THAT(inks, testing::Each(testing::Gt(255)));
}

TEST_F(DrawingTest, KeepsLettersWhileWindowOpens) {
  Label* label = SceneObject::New("Label", &canvas->Owner())->Add<Label>();
  label->SetText("abc");
  const auto renderedAt = [&](float a_scale) {
    FrameLoop::Step(0.02f);
    label->Owner().SetLocalScale(Vector3::One * a_scale);
    const uint32_t before = GlyphAtlas::Picture().change;
    Draw();
    Draw();
    return GlyphAtlas::Picture().change - before;
  };
  EXPECT_EQ(renderedAt(0.9f), 3u);
  for (const float scale : {0.95f, 0.99f, 1.02f, 1.0f}) EXPECT_EQ(renderedAt(scale), 0u) << scale;
  EXPECT_EQ(renderedAt(1), 3u) << "letters of a resting text have the exact size";
  EXPECT_EQ(renderedAt(1), 0u);
  EXPECT_EQ(renderedAt(2), 3u) << "too large a change";
}

TEST_F(DrawingTest, RimNeedsOnePiecePerLetterAndFoot) {
  picture->SetEnabled(false);
  const Ref<SceneObject> word = Build("Word").With<Label>({{"text", "Hi"}}).With<Rim>({{"width", 3}, {"foot", 2}});
  SceneObject::Clone(*word, &canvas->Owner());
  const std::vector<ScreenVertex>& vertices = Draw().vertices;
  ASSERT_EQ(vertices.size(), 3u * 2 * 4);
  auto letter = [&](size_t a_number) {
    return Rect::FromCorners(vertices[4 * a_number].at.XY(), vertices[4 * a_number + 2].at.XY());
  };
  for (size_t i = 0; i < 2; ++i) {
    const Rect foot = letter(i);
    const Rect rim = letter(2 + i);
    const Rect text = letter(4 + i);
    EXPECT_NEAR(rim.width, text.width + 8, 1e-3f);  // including soft edges
    EXPECT_NEAR(rim.Center().x, text.Center().x, 1e-3f);
    EXPECT_NEAR(rim.Center().y, text.Center().y, 1e-3f);
    EXPECT_NEAR(foot.Center().y, text.Center().y - 2, 1e-3f);
    EXPECT_EQ(vertices[4 * (4 + i)].color, Color32(255, 255, 255, 255));
    EXPECT_LT(vertices[4 * (2 + i)].color.r, 60);
  }
  EXPECT_THAT(Ink(Draw()), testing::Each(testing::Gt(255)));
}

TEST_F(DrawingTest, AppliesGroupsMasksAndShadows) {
  canvas->Owner().Add<FadeGroup>()->SetOpacity(0.5f);
  SceneObject* window = SceneObject::New("Window", &canvas->Owner());
  window->Add<ViewMask>()->Place().SetSizeDelta({200, 100});
  window->Add<FadeGroup>()->SetOpacity(0.5f);
  picture->Owner().SetParent(window, Keep::Local);
  Outline* outline = picture->Owner().Add<Outline>();
  outline->SetColor({1, 0, 0, 1});
  outline->SetDistance({2, 3});
  const ScreenDrawing& drawing = Draw();
  ASSERT_EQ(drawing.vertices.size(), 5u * 4);
  EXPECT_EQ(drawing.vertices[16].at, Vector3(-20, -10, 0));  // the picture itself is drawn last
  EXPECT_EQ(drawing.vertices[16].color, Color32(255, 255, 255, 64));
  EXPECT_EQ(drawing.vertices[12].color, Color32(255, 0, 0, 64));
  EXPECT_EQ(std::abs(drawing.vertices[12].at.x + 20), 2);
  ASSERT_EQ(drawing.runs.size(), 1u);
  EXPECT_EQ(drawing.runs[0].clip, Rect(-100, -50, 200, 100));
  outline->SetEnabled(false);
  EXPECT_EQ(Draw().vertices.size(), 4u);

  picture->FadeTo(0, 0.4f);
  FrameLoop::Step(0.2f);
  EXPECT_NEAR(Draw().vertices[0].color.a, 32, 1);
  FrameLoop::Step(0.3f);
  EXPECT_TRUE(Draw().vertices.empty());

  picture->FadeTo(1, 0.4f);
  FrameLoop::Step(0.2f);
  picture->Owner().SetActive(false);
  picture->Owner().SetActive(true);
  EXPECT_EQ(picture->Opacity(), 1);
}

TEST_F(DrawingTest, ShowsFillAmountWithinRange) {
  picture->SetFill(PictureFill::FromLeft);
  const struct {
    float amount;
    float width;
  } cases[] = {{0.25f, 10}, {7, 40}, {-1, 0}, {std::nanf(""), 0}, {INFINITY, 40}};
  for (const auto& [amount, width] : cases) {
    picture->SetFillAmount(amount);
    EXPECT_EQ(std::isnan(amount), std::isnan(picture->FillAmount()));
    const std::vector<Rect> pieces = Pieces();
    EXPECT_EQ(pieces.empty() ? 0 : pieces[0].width, width) << amount;
  }
  picture->SetFillAmount(0.5f);
  picture->SetFill(PictureFill::FromTop);
  EXPECT_THAT(Pieces(), ElementsAre(Rect(0, 10, 40, 10)));

  // Clockwise from the top: the first half covers the right side.
  picture->SetFill(PictureFill::Round);
  float left = 0;
  for (const ScreenVertex& vertex : picture->Vertices()) left = std::min(left, vertex.at.x);
  EXPECT_NEAR(left, 0, 0.001f);
}

TEST_F(DrawingTest, KeepsSizeOfSpriteBorders) {
  const Ref<Sprite> sprite = Sprite::Make(Texture::Make(16, 16));
  sprite->SetBorder({4, 2, 4, 2});
  picture->SetSprite(sprite);
  const std::vector<Rect> pieces = Pieces();
  ASSERT_EQ(pieces.size(), 9u);
  EXPECT_EQ(pieces[0], Rect(0, 0, 4, 2));
  EXPECT_EQ(pieces[4], Rect(4, 2, 32, 16));
  EXPECT_EQ(picture->Vertices()[2].uv, Vector2(0.25f, 0.125f));
  // Without space along one axis, all borders are scaled down evenly.
  picture->Place().SetSizeDelta({4, 20});
  EXPECT_EQ(Pieces()[0], Rect(0, 0, 2, 1));
  // With little space between the borders, the part in between is cropped instead of compressed.
  picture->Place().SetSizeDelta({10, 20});
  EXPECT_EQ(Pieces()[1], Rect(4, 0, 2, 2));
  EXPECT_EQ(picture->Vertices()[6].uv, Vector2(0.375f, 0.125f));
}

}  // namespace
}  // namespace qorv
