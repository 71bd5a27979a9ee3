/*
 * Keeps a counted list of tile rectangles and turns it into two meshes, one for normal and one for
 * suppressed tiles. AddArea and RemoveArea only change the list; Refresh moves the object and
 * rebuilds both meshes through the shared AreaMesh. The first rebuild that finds a town also
 * creates the mesh objects and their materials, so there is nothing to pulse or fade before that.
 * Pulses and fades are routines that change only the tint of these materials, not the meshes.
 */
#include "client/town/AreaDrawerComponent.h"

#include <algorithm>

#include "client/town/AreaMesh.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/view/MeshDrawn.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {

QORV_DESCRIBE(AreaDrawerComponent) {
  QORV_FIELDS(m_suppressedColor, m_fadeCurve, m_fadeDuration, m_material, m_outerColor, m_innerColor, m_renderMode);
}
QORV_DESCRIBE_ENUM(AreaDrawerComponent::RenderMode) {
  type.In<AreaDrawerComponent>();
  QORV_MEMBERS(AreaDrawerComponent::RenderMode, Default, Flipped);
}

static constexpr float c_height = 0.5f;  // above the ground

AreaDrawerComponent::AreaDrawerComponent() = default;
AreaDrawerComponent::~AreaDrawerComponent() = default;

// --- Areas ---

bool AreaDrawerComponent::Area::IsPointInArea(int32_t a_x, int32_t a_y) const {
  // Both edges belong to the area: Left 0 and Right 3 cover four columns.
  return Rectangle.Left() <= a_x && a_x <= Rectangle.Right() && Rectangle.Top() <= a_y && a_y <= Rectangle.Bottom();
}

// The result points into m_areas, so it must not be kept while areas are added or removed.
AreaDrawerComponent::Area* AreaDrawerComponent::FindAreaForRectangle(const Rectangle& a_rectangle) {
  const auto found = std::ranges::find_if(m_areas, [&](const Area& a_area) {
    return a_area.Rectangle.Point(1) == a_rectangle.Point(1) && a_area.Rectangle.Point(2) == a_rectangle.Point(2);
  });
  return found == m_areas.end() ? nullptr : &*found;
}

void AreaDrawerComponent::AddArea(const Rectangle& a_rectangle, bool a_isSuppressed) {
  if (Area* area = FindAreaForRectangle(a_rectangle)) {
    ++area->Count;
    // The flag is only cleared here, so the order of the calls does not matter: normal then
    // suppressed and suppressed then normal both give a normal area with Count 2.
    if (!a_isSuppressed) area->IsSuppressed = false;
  } else {
    m_areas.push_back({a_rectangle, 1, a_isSuppressed});
  }
}

void AreaDrawerComponent::RemoveArea(const Rectangle& a_rectangleToRemove) {
  Area* area = FindAreaForRectangle(a_rectangleToRemove);
  // A rectangle that was not added is ignored. The distance from data() is the index of the area
  // to erase.
  if (area && --area->Count == 0) m_areas.erase(m_areas.begin() + (area - m_areas.data()));
}

AreaDrawerComponent::TileState AreaDrawerComponent::GetDeploymentTileState(int32_t a_x, int32_t a_y) const {
  TileState state = TileState::Empty;
  for (const Area& area : m_areas) {
    if (!area.IsPointInArea(a_x, a_y)) continue;
    // A normal area decides at once, while a suppressed one is only remembered, because a later
    // area may still be normal here.
    if (!area.IsSuppressed) return TileState::Deployable;
    state = TileState::Suppressed;
  }
  return state;
}

// --- Mesh ---

void AreaDrawerComponent::Refresh() {
  const FixedVector2 middle = GridData::GenerateGridToWorldCoordinates(0, 0);
  Refresh({middle.x.ToFloat(), middle.y.ToFloat()});
}
void AreaDrawerComponent::Refresh(Vector2 a_pos) {
  Owner().SetPosition({a_pos.x, c_height, a_pos.y});
  RegenerateMesh();
}

Ref<SceneObject> AreaDrawerComponent::CreateMeshObject(const char* a_name, int32_t a_queue,
                                                       AreaDisplayData& a_display) {
  // Each mesh gets its own copy, so that tinting it changes neither the other mesh nor other
  // drawers that use m_material.
  a_display.SharedMaterialInstance = m_material ? m_material->Copy() : New<Material>("Ground");
  a_display.SharedMaterialInstance->SetQueue(a_queue);
  SceneObject* object = SceneObject::New(a_name, &Owner());
  object->Add<MeshHolder>()->SetShared(New<Mesh>());
  auto* drawn = object->Add<MeshDrawn>();
  drawn->SetSharedMaterial(a_display.SharedMaterialInstance);
  drawn->castsShadows = false;
  return object;
}

void AreaDrawerComponent::CreateMeshObjects() {
  m_procMesh = CreateMeshObject("Proc mesh", ACTIVE_DEPLOYMENT_ZONE_QUEUE, m_normalDisplayData);
  // The original tint is stored because pulses and fades overwrite the one in the material.
  m_normalDisplayData.OrigionalTileColor = m_normalDisplayData.SharedMaterialInstance->GetColor(s_tintColorKey);
  m_procMeshSuppressed =
      CreateMeshObject("Proc mesh suppressed", SUPPRESSED_DEPLOYMENT_ZONE_QUEUE, m_suppressedDisplayData);
  m_suppressedDisplayData.OrigionalTileColor = m_suppressedColor;
  m_suppressedDisplayData.SharedMaterialInstance->SetColor(s_tintColorKey, m_suppressedColor);
}

void AreaDrawerComponent::RegenerateMesh() {
  const GameInstance* game = Current::Game();
  if (!game || !game->CurrentTown) return;
  const IntVector2 size = game->CurrentTown->Data->Grid->GridSize();
  const IntVector2 middle(size.X / 2, size.Y / 2);
  // Both mesh objects are created together, so checking one is enough.
  if (!m_procMesh) CreateMeshObjects();

  AreaMesh& shape = AreaMesh::Workspace();
  // Clear sets the grid size that AddTile checks against, so it has to come first. The workspace
  // is shared, so its result must reach the meshes before another drawer clears it.
  shape.Clear(size);
  if (m_renderMode == RenderMode::Default) {
    for (const Area& area : m_areas) {
      // An area may extend beyond the edge of the town.
      const Rectangle& tiles = area.Rectangle;
      // With 10 columns, middle.X is 5 and the valid columns are -5 to 4. An area from 3 to 8 is
      // cut to 3 and 4, which become grid columns 8 and 9.
      const int32_t right = std::min(tiles.Right(), size.X - middle.X - 1);
      const int32_t bottom = std::min(tiles.Bottom(), size.Y - middle.Y - 1);
      for (int32_t x = std::max(tiles.Left(), -middle.X); x <= right; ++x) {
        for (int32_t y = std::max(tiles.Top(), -middle.Y); y <= bottom; ++y) {
          shape.AddTile(middle.X + x, middle.Y + y, area.IsSuppressed);
        }
      }
    }
  } else {
    for (int32_t x = 0; x < size.X; ++x) {
      for (int32_t y = 0; y < size.Y; ++y) {
        const TileState state = GetDeploymentTileState(x - middle.X, y - middle.Y);
        // Tiles without an area are drawn as normal and suppressed ones as suppressed, so only
        // deployable tiles stay free.
        if (state != TileState::Deployable) shape.AddTile(x, y, state == TileState::Suppressed);
      }
    }
  }
  shape.Build(m_outerColor, m_innerColor);

  // The triangles index the common vertex list, so both meshes get all vertices and colors and
  // differ only in their triangles.
  const auto show = [&](const SceneObject& a_object, const std::vector<uint32_t>& a_triangles) {
    Mesh& mesh = *a_object.Get<MeshHolder>()->Shared();
    mesh.SetVertices(shape.Vertices());
    mesh.SetTriangles(a_triangles);
    mesh.SetColors(shape.Colors());
  };
  show(*m_procMesh, shape.NormalTriangles());
  show(*m_procMeshSuppressed, shape.SuppressedTriangles());
}

// --- Pulse and fade ---

void AreaDrawerComponent::StartPulseArea(const Ref<AreaDrawerPulseData>& a_pusleData) {
  if (!m_normalDisplayData.SharedMaterialInstance || !a_pusleData) return;
  StopAll();
  Start(PulseArea(a_pusleData, m_normalDisplayData, nullptr, false));
}

void AreaDrawerComponent::StartFadeArea(std::function<void()> a_callback) {
  // Stops once for both fades. Stopping inside StartFade would let the second fade end the first.
  StopAll();
  // Only this fade gets the callback, so that it is not called twice.
  StartFade(m_normalDisplayData, std::move(a_callback));
  StartFade(m_suppressedDisplayData, nullptr);
}

void AreaDrawerComponent::StartFade(const AreaDisplayData& a_display, std::function<void()> a_callback) {
  if (a_display.SharedMaterialInstance && Running()) {
    // A fade is a pulse towards the same color with opacity 0. It needs a_blendAlpha, since
    // GetColor would otherwise keep the old opacity, and it does not restore the color, so the
    // area stays faded.
    const auto fade =
        New<AreaDrawerPulseData>(m_fadeCurve, a_display.OrigionalTileColor.WithAlpha(0), m_fadeDuration, false);
    Start(PulseArea(fade, a_display, std::move(a_callback), true));
  } else if (a_callback) {
    a_callback();
  }
}

Routine AreaDrawerComponent::PulseArea(Ref<AreaDrawerPulseData> a_pulse, AreaDisplayData a_display,
                                       std::function<void()> a_callback, bool a_blendAlpha) {
  // The parameters are copies because the routine outlives the call that starts it. The copied Ref
  // keeps this material alive.
  Material& material = *a_display.SharedMaterialInstance;
  // Uses the stored tint instead of the material's current one, so a pulse that replaces another
  // does not start from a half blended color.
  const Color before = a_display.OrigionalTileColor;
  // The last step may pass the end: with a duration of 0.5 and steps of 0.05, 0.48 becomes 0.53.
  // The color set after the loop therefore uses the exact duration or the original tint. A
  // duration of 0 skips the loop.
  for (float elapsed = 0; elapsed < a_pulse->m_curveDuration;) {
    elapsed += Clock::Step();
    material.SetColor(s_tintColorKey, a_pulse->GetColor(elapsed, before, a_blendAlpha));
    co_await NextFrame();
  }
  material.SetColor(s_tintColorKey, a_pulse->m_restoreColorOnComplete
                                        ? before
                                        : a_pulse->GetColor(a_pulse->m_curveDuration, before, a_blendAlpha));
  // Has to stay last, because the callback may destroy the object that owns this drawer.
  if (a_callback) a_callback();
}

}  // namespace qorv
