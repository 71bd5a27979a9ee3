#include "ui/safes/OpenMeteorUI.h"

#include "client/NotBuilt.h"
#include "client/sound/SoundGroup.h"
#include "engine/animation/Animator.h"
#include "foundation/types/Describe.h"
#include "ui/safes/MeteorModelData.h"
#include "ui/safes/MeteorRewardEntry.h"

namespace qorv {

QORV_DESCRIBE(OpenMeteorUI) {
  type.Add("m_animator", &Self::m_animator);
  type.Add("m_meteorModelData", &Self::m_meteorModelData);
  type.Add("m_meteorNodeA", &Self::m_meteorNodeA);
  type.Add("m_meteorNodeB", &Self::m_meteorNodeB);
  type.Add("m_meteorNodeC", &Self::m_meteorNodeC);
  type.Add("m_meteorNodeD", &Self::m_meteorNodeD);
  type.Add("m_meteorNodeE", &Self::m_meteorNodeE);
  type.Add("m_meteorIntroSoundGroup", &Self::m_meteorIntroSoundGroup);
  type.Method("Animator_MeteorIntro", &Self::Animator_MeteorIntro);
  type.Method("Animator_TurnOffEmission", &Self::Animator_TurnOffEmission);
  type.Method("OnCloseButtonClicked", &Self::OnCloseButtonClicked);
  type.Method("BackButtonClicked", &Self::BackButtonClicked);
}

OpenMeteorUI::OpenMeteorUI() = default;
OpenMeteorUI::~OpenMeteorUI() = default;

Event<bool> OpenMeteorUI::OnShow;

void OpenMeteorUI::Show(Ref<LootTableRewards> /*a_rewards*/, Ref<SafeTemplate> /*a_crate*/,
                        std::function<void()> /*a_closed*/) {
  NotBuilt("OpenMeteorUI::Show");
}

void OpenMeteorUI::Show(Ref<LootRewardInfo> /*a_reward*/, std::function<void()> /*a_closed*/) {
  NotBuilt("OpenMeteorUI::Show");
}

void OpenMeteorUI::Show(std::vector<Ref<LootRewardInfo>> /*a_rewardInfos*/, std::function<void()> /*a_closed*/) {
  NotBuilt("OpenMeteorUI::Show");
}

void OpenMeteorUI::SetSkipClose(bool a_skips) {
  m_skipClose = a_skips;
}

void OpenMeteorUI::OnCloseButtonClicked() {
  NotBuilt("OpenMeteorUI::OnCloseButtonClicked");
}

void OpenMeteorUI::BackButtonClicked() {
  NotBuilt("OpenMeteorUI::BackButtonClicked");
}

void OpenMeteorUI::OnDMOfferScreenClosed() {
  NotBuilt("OpenMeteorUI::OnDMOfferScreenClosed");
}

void OpenMeteorUI::SkipCloseExit() {
  NotBuilt("OpenMeteorUI::SkipCloseExit");
}

void OpenMeteorUI::TutorialDisableCallbacks() {
  NotBuilt("OpenMeteorUI::TutorialDisableCallbacks");
}

RoutineHandle OpenMeteorUI::PrecacheMeteorRewardViewAssets() {
  NotBuilt("OpenMeteorUI::PrecacheMeteorRewardViewAssets");
}

void OpenMeteorUI::Animator_MeteorIntro(int32_t /*a_index*/) {
  NotBuilt("OpenMeteorUI::Animator_MeteorIntro");
}

void OpenMeteorUI::Animator_TurnOffEmission() {
  NotBuilt("OpenMeteorUI::Animator_TurnOffEmission");
}

void OpenMeteorUI::OnMeteorArtifactsRevealed() {
  NotBuilt("OpenMeteorUI::OnMeteorArtifactsRevealed");
}

void OpenMeteorUI::OnShowArtifactDetails(CrystalRewardEntry* /*a_view*/) {
  NotBuilt("OpenMeteorUI::OnShowArtifactDetails");
}

void OpenMeteorUI::OnCrystalSold(CrystalInspectionUI* /*a_ui*/) {
  NotBuilt("OpenMeteorUI::OnCrystalSold");
}

}  // namespace qorv
