// Draws areas of the town's grid on the ground, as one flat shape with soft, round edges: where units or towers may be
// deployed. The owner adds rectangles of tiles and refreshes once; later it lets them pulse, or fade before it destroys
// the drawer:
//
//   drawer->AddArea({{0, 0}, {3, 3}}, false);
//   drawer->Refresh();
//   drawer->StartFadeArea([object] { Destroy(object); });
//
// Suppressed areas take no units for the moment and have a colour of their own. Tiles count from the middle of the
// town.
#pragma once

#include <functional>
#include <vector>

#include "client/town/AreaDrawerPulseData.h"
#include "engine/scene/Component.h"
#include "engine/view/Material.h"
#include "foundation/math/Rectangle.h"

namespace qorv {

class Mesh;
class Routine;

class AreaDrawerComponent final : public Component {
  QORV_TYPE(AreaDrawerComponent, Component)
 public:
  using AreaDrawerPulseData = qorv::AreaDrawerPulseData;
  enum class RenderMode : int32_t { Default, Flipped };  // the areas, or all but them
  enum class TileState : int32_t { Empty, Deployable, Suppressed };

  static constexpr const char* s_tintColorKey = "_TintColor";
  static constexpr int32_t ACTIVE_DEPLOYMENT_ZONE_QUEUE = 2501;
  static constexpr int32_t SUPPRESSED_DEPLOYMENT_ZONE_QUEUE = 2502;

  struct Area {
    bool IsPointInArea(int32_t a_x, int32_t a_y) const;

    qorv::Rectangle Rectangle;
    int32_t Count = 1;  // how often it was added
    bool IsSuppressed = false;
  };

  AreaDrawerComponent();
  ~AreaDrawerComponent() override;

  // Seen from the next Refresh on.
  void AddArea(const Rectangle& a_rectangle, bool a_isSuppressed);  // one that is added as both is not suppressed
  void RemoveArea(const Rectangle& a_rectangleToRemove);            // as often as it was added
  Area* FindAreaForRectangle(const Rectangle& a_rectangle);         // by its upper corners; may be none
  void Refresh();
  void Refresh(Vector2 a_pos);  // the middle of the town is there
  TileState GetDeploymentTileState(int32_t a_x, int32_t a_y) const;

  // Each ends the one before. The callback comes at once when there is nothing to fade.
  void StartPulseArea(const Ref<AreaDrawerPulseData>& a_pusleData);
  void StartFadeArea(std::function<void()> a_callback);

 private:
  struct AreaDisplayData {
    Ref<Material> SharedMaterialInstance;  // none before the first Refresh
    Color OrigionalTileColor;
  };

  void StartFade(const AreaDisplayData& a_display, std::function<void()> a_callback);
  Routine PulseArea(Ref<AreaDrawerPulseData> a_pulse, AreaDisplayData a_display, std::function<void()> a_callback,
                    bool a_blendAlpha);
  void RegenerateMesh();
  void CreateMeshObjects();
  Ref<SceneObject> CreateMeshObject(const char* a_name, int32_t a_queue, AreaDisplayData& a_display);

  // Set in the content.
  Color m_suppressedColor;
  Curve m_fadeCurve;  // from shown (0) to gone (1)
  float m_fadeDuration = 0;
  Ref<Material> m_material;
  Color m_outerColor;  // along the edges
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
