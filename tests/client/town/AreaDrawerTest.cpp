#include <gtest/gtest.h>

#include <algorithm>

#include "client/town/AreaDrawerComponent.h"
#include "client/town/AreaMesh.h"
#include "engine/view/MeshDrawn.h"
#include "tests/client/TestView.h"

namespace qorv {
namespace {

constexpr Color c_outer{1, 0, 0, 1};
constexpr Color c_inner{0, 1, 0, 1};

// One string per row: "#" is a normal tile, "s" a suppressed one, "." an empty one.
struct DrawnArea {
  explicit DrawnArea(const std::vector<std::string>& a_rows) : mesh(AreaMesh::Workspace()) {
    const IntVector2 size(static_cast<int32_t>(a_rows[0].size()), static_cast<int32_t>(a_rows.size()));
    mesh.Clear(size);
    for (int32_t y = 0; y < size.Y; ++y) {
      for (int32_t x = 0; x < size.X; ++x) {
        const char tile = a_rows[static_cast<size_t>(y)][static_cast<size_t>(x)];
        if (tile != '.') mesh.AddTile(x, y, tile == 's');
      }
    }
    mesh.Build(c_outer, c_inner);
  }
  size_t Vertices() const { return mesh.Vertices().size(); }
  size_t Normal() const { return mesh.NormalTriangles().size() / 3; }
  size_t Suppressed() const { return mesh.SuppressedTriangles().size() / 3; }
  AreaMesh& mesh;
};

TEST(AreaMesh, RoundsCorners) {
  struct Case {
    const char* what;
    std::vector<std::string> rows;
    size_t vertices, normal, suppressed;
  };
  const std::vector<Case> cases = {
      {"one tile is a square", {"#"}, 4, 2, 0},
      {"so are the ends of a line", {"###"}, 8, 6, 0},
      {"a block of four", {"##", "##"}, 25, 24, 0},
      {"in the middle of the town", {"....", ".##.", ".##.", "...."}, 25, 24, 0},
      {"a hole", {"###", "#.#", "###"}, 52, 48, 0},
      {"the inner corner of an L", {"#.", "##"}, 17, 14, 0},
      {"suppressed alone", {"ss", "ss"}, 25, 0, 24},
      {"normal tiles fill the cut corner", {"###", "#ss", "#ss"}, 44, 18, 24},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.what);
    const DrawnArea drawn(test.rows);
    EXPECT_EQ(drawn.Vertices(), test.vertices);
    EXPECT_EQ(drawn.Normal(), test.normal);
    EXPECT_EQ(drawn.Suppressed(), test.suppressed);
    EXPECT_EQ(drawn.mesh.Colors().size(), drawn.Vertices());
  }
}

TEST(AreaMesh, TrianglesFaceUpAndEdgesAreColored) {
  const DrawnArea drawn({"####", "#.s#", "#ss#", "####"});
  const std::vector<Vector3>& points = drawn.mesh.Vertices();
  for (const auto* triangles : {&drawn.mesh.NormalTriangles(), &drawn.mesh.SuppressedTriangles()}) {
    for (size_t i = 0; i < triangles->size(); i += 3) {
      const Vector3 a = points[(*triangles)[i]];
      const Vector3 b = points[(*triangles)[i + 1]];
      const Vector3 c = points[(*triangles)[i + 2]];
      EXPECT_GT(Cross(b - a, c - a).y, 0) << i;
    }
  }
  EXPECT_EQ(std::ranges::count(DrawnArea({"###", "###", "###"}).mesh.Colors(), c_inner), 4);
  EXPECT_EQ(std::ranges::count(DrawnArea({"#"}).mesh.Colors(), c_outer), 4);
}

TEST(AreaMesh, IgnoresTilesOutsideTown) {
  AreaMesh& mesh = AreaMesh::Workspace();
  mesh.Clear({2, 2});
  for (const IntVector2 tile : {IntVector2(-1, 0), {0, -1}, {2, 0}, {0, 2}, {1000, 1000}}) {
    mesh.AddTile(tile.X, tile.Y, false);
  }
  mesh.Build(c_outer, c_inner);
  EXPECT_TRUE(mesh.Vertices().empty());
}

struct AreaDrawerTest : testing::Test {
  TestView view;
  AreaDrawerComponent* drawer = nullptr;

  explicit AreaDrawerTest(const char* a_mode = "Default") {
    const Ref<SceneObject> tree = SceneObject::NewTemplate("Zones");
    drawer = tree->Add<AreaDrawerComponent>();
    const auto set = [&](const char* a_field, Value a_value) {
      AreaDrawerComponent::StaticType().FindField(a_field)->Set(drawer, std::move(a_value));
    };
    const Ref<Material> material = New<Material>("Ground");
    material->SetColor("_TintColor", Color::White);
    set("m_material", Value(material));
    set("m_fadeCurve", Value(Curve::Line(0, 1)));
    set("m_fadeDuration", Value(0.25f));
    set("m_renderMode", Value(std::string(a_mode)));
    tree->Enter();
  }
  size_t Triangles(const char* a_child) const {
    return drawer->Owner().FindChild(a_child)->Get<MeshHolder>()->Shared()->Triangles().size() / 3;
  }
  Color Tint() const {
    return drawer->Owner().FindChild("Proc mesh")->Get<MeshDrawn>()->SharedMaterial()->GetColor("_TintColor");
  }
};
struct FlippedAreaDrawerTest : AreaDrawerTest {
  FlippedAreaDrawerTest() : AreaDrawerTest("Flipped") {}
};

TEST_F(AreaDrawerTest, NormalAreaOverridesSuppressedArea) {
  using TileState = AreaDrawerComponent::TileState;
  const Rectangle tile(IntVector2(2, 3), IntVector2(2, 3));
  drawer->AddArea(tile, true);
  drawer->AddArea(tile, true);
  EXPECT_EQ(drawer->GetDeploymentTileState(2, 3), TileState::Suppressed);
  drawer->AddArea(tile, false);
  EXPECT_EQ(drawer->GetDeploymentTileState(2, 3), TileState::Deployable);
  EXPECT_EQ(drawer->FindAreaForRectangle(tile)->Count, 3);
  drawer->Refresh();
  EXPECT_EQ(Triangles("Proc mesh"), 2u);
  EXPECT_EQ(Triangles("Proc mesh suppressed"), 0u);

  for (int i = 0; i < 3; ++i) drawer->RemoveArea(tile);
  EXPECT_EQ(drawer->GetDeploymentTileState(2, 3), TileState::Empty);
  drawer->AddArea(Rectangle(IntVector2(-1000000, -1000000), IntVector2(1000000, 1000000)), false);
  drawer->Refresh();
  EXPECT_EQ(Triangles("Proc mesh"), 36 * 36 * 2u + 4 * 4);
}

TEST_F(FlippedAreaDrawerTest, DrawsEverythingExceptAreas) {
  drawer->AddArea(Rectangle(IntVector2(-18, -18), IntVector2(17, 15)), false);
  drawer->AddArea(Rectangle(IntVector2(-18, 16), IntVector2(17, 16)), true);
  drawer->Refresh();
  EXPECT_EQ(Triangles("Proc mesh"), 36 * 2u);
  EXPECT_EQ(Triangles("Proc mesh suppressed"), 36 * 2u);
}

TEST_F(AreaDrawerTest, PulsesAndFades) {
  drawer->AddArea(Rectangle(IntVector2(0, 0), IntVector2(1, 1)), false);
  int faded = 0;
  drawer->StartFadeArea([&] { ++faded; });
  EXPECT_EQ(faded, 1) << "nothing is there yet";

  drawer->Refresh();
  drawer->StartPulseArea(New<AreaDrawerPulseData>(Curve::Line(0, 1), Color(1, 0, 0, 0), 0.25f, true));
  view.Seconds(0.125f);
  EXPECT_LT(Tint().g, 0.6f);
  EXPECT_EQ(Tint().a, 1);
  view.Seconds(0.25f);
  EXPECT_EQ(Tint(), Color::White);

  drawer->StartFadeArea([&] { ++faded; });
  view.Seconds(0.125f);
  EXPECT_EQ(faded, 1);
  EXPECT_LT(Tint().a, 0.6f);
  view.Seconds(0.25f);
  EXPECT_EQ(faded, 2);
  EXPECT_EQ(Tint().a, 0);
}

}  // namespace
}  // namespace qorv
