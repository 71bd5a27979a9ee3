#include "ui/missions/DailyArtifactsPanel.h"

#include <algorithm>

#include "client/ports/TownScreensPort.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "engine/view/Sprite.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/game/Current.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(DailyArtifactsPanel) {
  QORV_FIELDS(m_artifacts, m_artifactBGs, m_crystalOffBG, m_crystalOnBG, m_mainAnimator, m_artifactAnimators, m_animFX);
  QORV_METHODS(Animator_MainAnimationComplete);
}

static constexpr double c_secondsBetweenLooks = 1;

DailyArtifactsPanel::DailyArtifactsPanel() = default;
DailyArtifactsPanel::~DailyArtifactsPanel() = default;

void DailyArtifactsPanel::Init() {
  UpdateSlots();
  m_midnight = TimeUtility::Server().Date() + TimeSpan::FromDays(1);
}

void DailyArtifactsPanel::OnEnabled() {
  Init();
  // The artifacts are scaled up when the panel's own animation is complete.
  for (const Ref<Animator>& animator : m_artifactAnimators) {
    if (animator) animator->Owner().SetLocalScale({});
  }
}
void DailyArtifactsPanel::OnDisabled() {
  TownScreensPort::Get().EndMeteorReveal();
  for (const Ref<SceneObject>& effect : m_animFX) UIUtils::SetActive(effect, false);
}

void DailyArtifactsPanel::OnFrame() {
  if (Clock::Game() < m_nextLook) return;
  m_nextLook = Clock::Game() + c_secondsBetweenLooks;
  if (m_midnight >= TimeUtility::Server()) return;
  Init();
  PlayArtifacts();  // the ones that were inactive are still scaled to 0
}

static std::vector<int32_t> SlotsOfToday() {
  std::vector<int32_t> slots;
  const CrystalAttributeManager* manager = CrystalAttributeManager::Instance();
  if (!manager) return slots;
  for (const char* name :
       {DailyArtifactsPanel::DailyArtifactTableNameA, DailyArtifactsPanel::DailyArtifactTableNameB}) {
    const CrystalAttributeTableTemplateInt* table = manager->GetSlotEntryFromTable(name);
    const CrystalAttributeOptionListInt* options = table ? table->Options() : nullptr;
    if (!options) continue;
    const std::vector<int32_t> values = options->GetValidOptionValues(*New<GameEventParticipant>(Current::Game()));
    slots.insert(slots.end(), values.begin(), values.end());
  }
  return slots;
}

void DailyArtifactsPanel::UpdateSlots() {
  const std::vector<int32_t> today = SlotsOfToday();
  if (today.empty()) return;
  for (size_t i = 0; i < m_artifacts.size(); ++i) {
    const bool drops = std::ranges::count(today, static_cast<int32_t>(i) + 1) > 0;
    UIUtils::SetActive(m_artifacts[i], drops);
    if (i < m_artifactBGs.size() && m_artifactBGs[i])
      m_artifactBGs[i]->SetSprite(drops ? m_crystalOnBG : m_crystalOffBG);
  }
}

void DailyArtifactsPanel::Animator_MainAnimationComplete() {
  PlayArtifacts();
  UIUtils::SetTrigger(m_mainAnimator, "RevealTime");
}

void DailyArtifactsPanel::PlayArtifacts() {
  for (size_t i = 0; i < std::min(m_artifacts.size(), m_artifactAnimators.size()); ++i) {
    const Ref<Animator>& animator = m_artifactAnimators[i];
    if (!animator) continue;
    animator->SetEnabled(false);
    if (m_artifacts[i] && m_artifacts[i]->Active()) animator->SetEnabled(true);  // restarts the animation
  }
}

}  // namespace qorv
