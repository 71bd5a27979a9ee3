// Draws areas of the town's grid on the ground, such as the zones where units or towers can be deployed. The result is
// a flat mesh with soft, round edges. Add rectangles of tiles and call Refresh once afterwards:
//
//   drawer->AddArea({{0, 0}, {3, 3}}, false);
//   drawer->Refresh();
//   drawer->StartFadeArea([object] { Destroy(object); });
//
// Suppressed areas, where no units can be deployed at the moment, have a different color. Tile coordinates are relative
// to the center of the town.
#pragma once

#include <functional>
#include <vector>

#include "client/town/AreaDrawerPulseData.h"
#include "engine/scene/Component.h"
#include "engine/view/Material.h"
#include "foundation/math/Rectangle.h"

namespace qorv {

class Routine;

class AreaDrawerComponent final : public Component {
  QORV_TYPE(AreaDrawerComponent, Component)
 public:
  using AreaDrawerPulseData = qorv::AreaDrawerPulseData;
  enum class RenderMode : int32_t { Default, Flipped };  // draw the areas, or everything except them
  enum class TileState : int32_t { Empty, Deployable, Suppressed };

  static constexpr const char* s_tintColorKey = "_TintColor";
  static constexpr int32_t ACTIVE_DEPLOYMENT_ZONE_QUEUE = 2501;
  static constexpr int32_t SUPPRESSED_DEPLOYMENT_ZONE_QUEUE = 2502;

  struct Area {
    bool IsPointInArea(int32_t a_x, int32_t a_y) const;

    qorv::Rectangle Rectangle;
    int32_t Count = 1;  // number of AddArea calls for this rectangle
    bool IsSuppressed = false;
  };

  AreaDrawerComponent();
  ~AreaDrawerComponent() override;

  // Changes are only visible after Refresh. If the same area is added several times, it is only suppressed if all calls
  // say so.
  void AddArea(const Rectangle& a_rectangle, bool a_isSuppressed);
  void RemoveArea(const Rectangle& a_rectangleToRemove);     // must be called once for each AddArea
  Area* FindAreaForRectangle(const Rectangle& a_rectangle);  // compares the two upper corners; may return null
  void Refresh();
  void Refresh(Vector2 a_pos);  // a_pos: position of the town's center
  TileState GetDeploymentTileState(int32_t a_x, int32_t a_y) const;

  // Each call ends the previous pulse or fade. If there is nothing to fade, the callback is called immediately.
  void StartPulseArea(const Ref<AreaDrawerPulseData>& a_pusleData);
  void StartFadeArea(std::function<void()> a_callback);

 private:
  struct AreaDisplayData {
    Ref<Material> SharedMaterialInstance;  // null before the first Refresh
    Color OrigionalTileColor;
  };

  void StartFade(const AreaDisplayData& a_display, std::function<void()> a_callback);
  Routine PulseArea(Ref<AreaDrawerPulseData> a_pulse, AreaDisplayData a_display, std::function<void()> a_callback,
                    bool a_blendAlpha);
  void RegenerateMesh();
  void CreateMeshObjects();
  Ref<SceneObject> CreateMeshObject(const char* a_name, int32_t a_queue, AreaDisplayData& a_display);

  // Set by the .tree file.
  Color m_suppressedColor;
  Curve m_fadeCurve;  // 0: visible, 1: invisible
  float m_fadeDuration = 0;
  Ref<Material> m_material;
  Color m_outerColor;  // at the edges
  Color m_innerColor;
  RenderMode m_renderMode = RenderMode::Default;

  Ref<SceneObject> m_procMesh;
  Ref<SceneObject> m_procMeshSuppressed;
  std::vector<Area> m_areas;
  AreaDisplayData m_normalDisplayData;
  AreaDisplayData m_suppressedDisplayData;
};

QORV_ENUM(AreaDrawerComponent::RenderMode)

}  // namespace qorv
