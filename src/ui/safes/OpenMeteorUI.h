// Opens up to four meteors at once: they break, and the artifacts inside lie there as cards to be turned over. After
// the last one an offer may follow.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Animator;
class CrystalInspectionUI;
class CrystalRewardEntry;
class DMBoosterTemplate;
class LootRewardInfo;
class LootTableRewards;
class MeteorModelData;
class MeteorRewardEntry;
class SafeTemplate;
class SpecificSoundGroup;
class Visual;

class OpenMeteorUI final : public QorvBaseUI {
  QORV_TYPE(OpenMeteorUI, QorvBaseUI)
 public:
  static constexpr int32_t NUM_FRAGMENTS = 5;
  static constexpr int32_t GIANT_ARTIFACT_REWARD_NUM = 5;
  static constexpr int32_t MAX_ARTIFACTS_PER_METEOR = 6;

  OpenMeteorUI();
  ~OpenMeteorUI() override;

  static Event<bool> OnShow;
  // Of whoever has set the screen up in advance.
  std::function<void(bool)> del_fadeBeginCallback;
  std::function<void()> del_fadeOutPeak;

  // On the open screen. a_crate may be none.
  void Show(Ref<LootTableRewards> a_rewards, Ref<SafeTemplate> a_crate, std::function<void()> a_closed);
  void Show(Ref<LootRewardInfo> a_reward, std::function<void()> a_closed);
  void Show(std::vector<Ref<LootRewardInfo>> a_rewardInfos, std::function<void()> a_closed);

  // On: the screen stays when it is closed, and whoever has set it up hides it.
  bool SkipClose() const { return m_skipClose; }
  void SetSkipClose(bool a_skips);

  void OnCloseButtonClicked();
  void BackButtonClicked();
  void OnDMOfferScreenClosed();
  void SkipCloseExit();
  void TutorialDisableCallbacks();
  RoutineHandle PrecacheMeteorRewardViewAssets();

  void Animator_MeteorIntro(int32_t a_index);
  void Animator_TurnOffEmission();

  void OnMeteorArtifactsRevealed();
  void OnShowArtifactDetails(CrystalRewardEntry* a_view);
  void OnCrystalSold(CrystalInspectionUI* a_ui);

  void OnStarted() override;
  void OnDestroyed() override;

 private:
  std::array<Ref<MeteorRewardEntry>, 5> Places() const;
  void ShowTitle(const std::vector<Ref<LootRewardInfo>>& a_rewardInfos);
  void ShowResources(const std::vector<Ref<LootRewardInfo>>& a_rewardInfos);
  void CheckForOffer();
  Routine CheckForOfferCR();
  bool HasDMOffer();
  static Routine PrecacheCR(std::vector<int32_t> a_effects, int32_t a_card);

  // Set in the tree.
  Ref<Animator> m_animator;
  Ref<MeteorModelData> m_meteorModelData;
  Ref<MeteorRewardEntry> m_meteorNodeA;
  Ref<MeteorRewardEntry> m_meteorNodeB;
  Ref<MeteorRewardEntry> m_meteorNodeC;
  Ref<MeteorRewardEntry> m_meteorNodeD;
  Ref<MeteorRewardEntry> m_meteorNodeE;
  Ref<SpecificSoundGroup> m_meteorIntroSoundGroup;
  Ref<Animator> m_arrangement;  // puts the places by the number of "Meteors"
  Ref<Visual> m_titleText;
  Ref<Visual> m_goldText;  // what lay beside the artifacts; hidden with all around it when there was none
  Ref<Visual> m_dustText;
  Ref<Visual> m_gemsText;

  int32_t m_numMeteors = 0;  // with artifacts that are not revealed
  bool m_skipClose = false;
  Ref<CrystalInspectionUI> m_crystalInspectionUI;
  Ref<CrystalRewardEntry> m_lastCrystalClicked;
  Ref<DMBoosterTemplate> m_boosterTemplate;  // of the offer that follows
  std::function<void()> m_onClosed;
};

}  // namespace qorv
