#include "ui/combat/InWorld_BuildingNameplate.h"

#include <algorithm>

#include "client/buildings/BuildingRenderBehavior.h"
#include "engine/screen/Display.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/UprightScale.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/units/BuildingDataTowerSupport.h"
#include "simulation/units/TowerDataTemplate.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/InWorldPlace.h"
#include "ui/combat/InWorld_Level.h"
#include "ui/flow/FightScreens.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"

namespace qorv {

QORV_DESCRIBE(InWorld_BuildingNameplate) {
  QORV_FIELDS(m_NameTextField, m_LevelPlate, m_star, m_bldgDescriptionText, m_healthTextField);
}
QORV_DESCRIBE(InWorld_BuildingNotification) {
  QORV_FIELDS(m_notificationIcon);
  QORV_METHODS(OnClicked);
}
QORV_DESCRIBE(UI_BuildingNotification) {
  QORV_FIELDS(m_notificationIcon);
}

// Template ids of buildings whose health is not displayed.
static constexpr int32_t c_withoutHealth[] = {14101, 14100, 2801, 1009};

// Returns the building itself, or the tower that it protects as a shield generator, or null for all other buildings.
static BuildingDataDefenseTower* FindTower(BuildingData* a_building) {
  if (auto* tower = As<BuildingDataDefenseTower>(a_building)) return tower;
  auto* generator = As<BuildingDataTowerSupportShieldGenerator>(a_building);
  return generator ? generator->LinkedTower() : nullptr;
}

void InWorld_BuildingNameplate::SetInfo(const BuildingRenderBehavior& a_building) {
  const BuildingInstance* building = a_building.Instance();
  const BuildingTemplate* buildingTemplate = a_building.Template();
  if (!building || !buildingTemplate) return;

  LocalizationText* name = building->Data->GetName();
  if (m_NameTextField) m_NameTextField->SetText(name ? name->Text() : std::string());

  if (m_bldgDescriptionText) {
    auto* tower = As<BuildingDataDefenseTower>(building->Data.Get());
    const bool isScouting = Screens::Fight() && Screens::Fight()->IsScouting();
    const bool isShown = tower && isScouting;
    if (isShown) UIUtils::SetText(m_bldgDescriptionText, tower->Template()->Description);
    UIUtils::SetActive(m_bldgDescriptionText, isShown);
  }

  const BuildingDataDefenseTower* tower = FindTower(building->Data.Get());
  UIUtils::SetActive(m_LevelPlate, tower != nullptr);
  if (m_LevelPlate && tower) {
    const TowerDataTemplate* towerTemplate = tower->DataTemplate();
    m_LevelPlate->SetLevelDisplay(tower->Level(), towerTemplate ? towerTemplate->m_rarity : Enums::RARITY::NONE);
  }

  UIUtils::SetActive(m_star, buildingTemplate->m_targetingCategory == Enums::TARGETINGCATEGORY::OBJECTIVE);

  if (m_healthTextField) {
    UIUtils::SetMadlibArgs(m_healthTextField, "NUM", building->MaxHP(), true);
    const int32_t id = building->TemplateID();
    const bool hasHealth =
        std::find(std::begin(c_withoutHealth), std::end(c_withoutHealth), id) == std::end(c_withoutHealth);
    UIUtils::SetActive(Ref<SceneObject>(m_healthTextField->Owner().Parent()), hasHealth);
  }
}

void InWorld_BuildingNameplate::SetDisplayScore(const std::string& a_text) {
  if (m_NameTextField) m_NameTextField->SetText(a_text);
}

// Returns the local x coordinate that is nearest to a_x at which the whole plate is within the display.
static float KeepFromSides(const SceneObject& a_plate, float a_x) {
  constexpr float c_aside = 16;  // the level and the star stick out at the sides of the plate
  const ScreenRect& rect = *a_plate.Rect();
  const float side = (rect.Parent()->Width() - rect.Width()) / 2 - c_aside;
  return std::clamp(a_x, -side, side);
}

// Moves the plate below the clock of the combat HUD, or the countdown below it, and away from the sides of the display.
static void KeepInSight(SceneObject& a_plate, const CombatHUDUI& a_hud) {
  constexpr float c_belowClock = 58;  // from the upper edge of the display
  constexpr float c_belowCountdown = 102;
  const ScreenRect& rect = *a_plate.Rect();
  const float room = (a_hud.TimerUI() ? c_belowCountdown : c_belowClock) * UprightScale::Of(a_hud.Owner());
  Vector3 at = a_plate.LocalPosition();
  at.x = KeepFromSides(a_plate, at.x);
  at.y = std::min(at.y, rect.Parent()->Height() / 2 - room - rect.Height());
  a_plate.SetLocalPosition(at);
}

// Moves the plate below the resource bars and away from the sides of the display. If the player scrolls the building
// out of the display, the plate follows it.
static void KeepInTown(SceneObject& a_plate) {
  const float edge = a_plate.Rect()->Parent()->Width() / 2;
  const Vector3 building = a_plate.LocalPosition();
  const float outside = building.x - std::clamp(building.x, -edge, edge);
  a_plate.SetLocalPosition({KeepFromSides(a_plate, building.x) + outside, building.y, building.z});

  const ResourceBarPanel* bar =
      ResourceHUD::HasInstance() ? ResourceHUD::Instance()->GetResourceBar(Enums::RTYPE::GOLD) : nullptr;
  if (!bar || !bar->Running()) return;
  const auto resources = bar->Owner().Rect()->Corners();
  const auto plate = a_plate.Rect()->Corners();
  const float gap = (resources[2].y - resources[0].y) / 6;
  const float highest = resources[0].y - gap - (plate[2].y - plate[0].y);
  Vector3 at = a_plate.Position();
  at.y = std::min(at.y, highest + std::max(at.y - static_cast<float>(Display::Height()), 0.0f));
  a_plate.SetPosition(at);
}

void InWorld_BuildingNameplate::OnLateFrame() {
  if (followTransform) {
    PlaceOnCanvas(Owner(), followTransform->Position());
    const FightScreens* fight = Screens::Fight();
    fight && fight->IsScouting() ? KeepInSight(Owner(), *fight->CombatHUD()) : KeepInTown(Owner());
  } else {
    Destroy(&Owner());
  }
}

void InWorld_BuildingNotification::SetNotificationIcon(const Ref<Sprite>& a_icon) {
  if (m_notificationIcon) m_notificationIcon->SetSprite(a_icon);
}

void UI_BuildingNotification::SetNotificationIcon(const Ref<Sprite>& a_icon) {
  if (!m_notificationIcon) m_notificationIcon = Get<Picture>();
  if (m_notificationIcon) m_notificationIcon->SetSprite(a_icon);
}

}  // namespace qorv
