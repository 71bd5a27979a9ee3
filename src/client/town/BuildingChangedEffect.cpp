#include "client/town/BuildingChangedEffect.h"

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/camera/QorvSimCamera.h"
#include "client/town/TownClientManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/widgets/UITween.h"

namespace qorv {

QORV_DESCRIBE(BuildingChangedEffect) {
  QORV_FIELDS(m_itemImage);
}

LogSubSystem& BuildingChangedEffect::SubSys = LogSubSystem::Create("BuildingChangedEffect", LogLevel::All);

BuildingChangedEffect::BuildingChangedEffect() = default;
BuildingChangedEffect::~BuildingChangedEffect() = default;

void BuildingChangedEffect::Fly(const BuildingRenderBehavior& a_bldg, Vector3 a_start,
                                std::function<void()> a_onArrival) {
  constexpr float c_before = 0.05f;
  constexpr float c_seconds = 0.5f;
  Owner().SetPosition(a_start);
  const Vector3 way = MainUICanvas::Instance()->WorldPointsToScreenDelta(a_start, a_bldg.Owner().Position());
  UITween::On(&Owner())
      .Wait(c_before)
      .MoveDeltaLocalPosition(way, c_seconds, Easing::GetEase(Easing::EasingFunc::QuadEaseIn))
      .Call([object = Ref<SceneObject>(&Owner()), arrive = std::move(a_onArrival)] {
        arrive();
        Destroy(object);
      });
}

void BuildingChangedEffect::Init(BuildingRenderBehavior& a_bldg, const Ref<BuildingAppearanceTemplate>& a_newTemplate,
                                 const Ref<Sprite>& a_sprite, Vector3 a_start) {
  m_itemImage->SetSprite(a_sprite);
  Fly(a_bldg, a_start, [building = Ref<BuildingInstance>(a_bldg.Instance()), a_newTemplate] {
    building->SwapTemplate(a_newTemplate);
    const auto action = New<ChangeAppearanceAction>();
    action->m_buildingID = building->InstanceID();
    action->m_newAppearanceID = a_newTemplate->m_templateID;
    ServerActionManager::SendAction(action);
  });
}

void BuildingChangedEffect::InitBuildingSwap(BuildingRenderBehavior& a_bldg,
                                             const Ref<BuildingAppearanceTemplate>& a_oldTemplate, Vector3 a_start) {
  m_shakeCamera = true;
  const Ref<BuildingInstance> building = a_bldg.Instance();
  const Ref<BuildingAppearanceTemplate> newTemplate = building->AppearanceTemplate();
  SpriteDisplayData::UpdateImage(m_itemImage, newTemplate->GetIcon());
  building->SwapTemplate(a_oldTemplate);
  BuildingRenderBehavior* former = BuildingRenderBehavior::Of(building.Get());
  former->InitializeMovementVisualState(Color::Clear);
  Fly(*former, a_start, [building, newTemplate] {
    if (BuildingRenderBehavior* view = BuildingRenderBehavior::Of(building.Get())) view->ResetMovementVisualState();
    building->SwapTemplate(newTemplate);
    if (const BuildingRenderBehavior* view = BuildingRenderBehavior::Of(building.Get())) {
      TriggerPlacementEffects(view->Owner().Position(), *view);
    }
    if (std::exchange(m_shakeCamera, false)) QorvSimCamera::Instance()->PlayAnim(CamAnim::Shake);
  });
}

void BuildingChangedEffect::TriggerPlacementEffects(Vector3 a_position, const BuildingRenderBehavior& a_bldg) {
  TownClientManager::Get().CreatePlacementDust(a_bldg.Template()->Dimension.X, a_position);
}

}  // namespace qorv
