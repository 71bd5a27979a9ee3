#include "ui/combat/InWorld_CombatDragInfo.h"

#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Effects.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "platform/pools/GameObjectPool.h"
#include "simulation/player/CitizenData.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/land/TowerDeploymentArea.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/combat/InWorldPlace.h"
#include "ui/combat/InWorld_Level.h"
#include "ui/widgets/QVControls.h"

namespace qorv {

QORV_DESCRIBE(InWorld_CombatDragInfo) {
  QORV_FIELDS(m_nameText, m_levelPanel, m_levelText, m_canvasGroup, m_animator, m_gooCostObject, m_gooCostText,
              m_timeBeforeFade, m_fadeTime);
}
QORV_DESCRIBE(InWorld_EnergyCost) {
  QORV_FIELDS(m_energyText);
}
QORV_DESCRIBE(InWorld_GooGain) {
  QORV_FIELDS(m_gooCost);
  type.Method("Animator_Complete", &Self::Animator_Complete).With(New<AwaitedCall>());
}

Event<> InWorld_CombatDragInfo::OnCreate;

void InWorld_CombatDragInfo::OnCreated() {
  OnCreate.Raise();  // raised before registering the listener, which would close this label
  OnCreate.Add(this, &InWorld_CombatDragInfo::CloseUI);
}

void InWorld_CombatDragInfo::OnDestroyed() {
  Destroy(m_tempLocationObject);
}

void InWorld_CombatDragInfo::Init(CitizenData* a_citizen, const Vector3& a_worldPosition, bool a_fade,
                                  bool a_showCost) {
  if (!m_tempLocationObject) m_tempLocationObject = SceneObject::New("DragInfoFollowLocation");
  m_tempLocationObject->SetPosition(a_worldPosition);
  PlaceOnCanvas(Owner(), a_worldPosition);
  Init(a_citizen, m_tempLocationObject.Get(), a_fade, a_showCost);
}

void InWorld_CombatDragInfo::Init(CitizenData* a_citizen, SceneObject* a_follow, bool a_fade, bool a_showCost) {
  m_followTransform = a_follow;
  const UnitTemplate* unit = a_citizen ? a_citizen->Template() : nullptr;
  if (!unit) {
    CloseUI();
    return;
  }
  UIUtils::SetEnabled(m_animator, a_showCost);
  UIUtils::SetActive(m_gooCostObject, a_showCost);
  UIUtils::SetMadlibArgs(m_gooCostText, "NUM", unit->DeploymentCost, true);
  m_fadeOverTime = a_fade;
  UIUtils::SetText(m_nameText, unit->DisplayName());
  if (m_levelPanel) m_levelPanel->SetColor(RarityTint(unit->Rarity));
  UIUtils::SetMadlibArgs(m_levelText, "NUM", a_citizen->Level(), true);
}

void InWorld_CombatDragInfo::CloseUI() {
  if (UIManager::HasInstance()) UIManager::Instance()->CloseUI(this);
}

void InWorld_CombatDragInfo::OnLateFrame() {
  if (m_followTransform) PlaceOnCanvas(Owner(), m_followTransform->Position());
  if (!m_fadeOverTime) return;
  m_timer += Clock::Step();
  if (m_timer >= m_timeBeforeFade && m_canvasGroup) {
    m_canvasGroup->SetOpacity(SmoothStep(1, 0, (m_timer - m_timeBeforeFade) / m_fadeTime));
  }
  if (m_timer >= m_timeBeforeFade + m_fadeTime) CloseUI();
}

void InWorld_EnergyCost::Init(TowerDeploymentAreaInstance* a_area) {
  if (!a_area) return;
  m_deployArea = a_area;
  a_area->EnergyChanged.Add(this, &InWorld_EnergyCost::ShowEnergy);

  // Placed next to the tile in the corner with the smallest x and the largest y.
  if (!a_area->m_tiles.empty()) {
    IntVector2 corner = a_area->m_tiles.front();
    for (const IntVector2 tile : a_area->m_tiles) {
      if (tile.X <= corner.X && tile.Y >= corner.Y) corner = tile;
    }
    const FixedVector2 place = GridData::GenerateGridToWorldCoordinates(corner.X, corner.Y + 1);
    TargetTileWorldPos = {place.x.ToFloat(), 0, place.y.ToFloat()};
  }
  ShowEnergy();
}

void InWorld_EnergyCost::ShowEnergy() {
  if (m_energyText) m_energyText->SetText(std::to_string(m_deployArea->GetRemainingEnergy()));
}

void InWorld_EnergyCost::OnLateFrame() {
  const MainUICanvas* canvas = MainUICanvas::Instance();
  if (!canvas || !Owner().Rect()) return;
  const Vector3 place = canvas->WorldToCanvas(TargetTileWorldPos);
  Owner().Rect()->SetAt({place.x, place.y});
}

void InWorld_GooGain::SetGain(int32_t a_gain) {
  UIUtils::SetMadlibArgs(m_gooCost, "NUM", a_gain, true);
}

void InWorld_GooGain::Animator_Complete() {
  GameObjectPool::ReleaseToPool(this);
}

}  // namespace qorv
