// Opens up to four meteors at once. Their artifacts appear as cards that the player turns over. An offer may follow
// when the screen is closed.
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

  static bool IsOpen();
  static Event<bool> OnShow;  // raised only on closing, with false
  // Called when the screen is left or destroyed, but not when the program quits. May be empty.
  std::function<void(bool)> del_fadeBeginCallback;
  std::function<void()> del_fadeOutPeak;

  // Call these on a screen that is already shown. a_crate may be null. a_closed is called when the screen is destroyed,
  // but not when the program quits.
  void Show(Ref<LootTableRewards> a_rewards, Ref<SafeTemplate> a_crate, std::function<void()> a_closed);
  void Show(Ref<LootRewardInfo> a_reward, std::function<void()> a_closed);
  void Show(std::vector<Ref<LootRewardInfo>> a_rewardInfos, std::function<void()> a_closed);

  // If set, closing only calls del_fadeBeginCallback and del_fadeOutPeak and raises OnShow. The caller must hide or
  // destroy the screen.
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

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<MeteorModelData> m_meteorModelData;
  Ref<MeteorRewardEntry> m_meteorNodeA;
  Ref<MeteorRewardEntry> m_meteorNodeB;
  Ref<MeteorRewardEntry> m_meteorNodeC;
  Ref<MeteorRewardEntry> m_meteorNodeD;
  Ref<MeteorRewardEntry> m_meteorNodeE;
  Ref<SpecificSoundGroup> m_meteorIntroSoundGroup;
  Ref<Animator> m_arrangement;  // places the meteors by their number, its parameter "Meteors"
  Ref<Visual> m_titleText;
  // Resources from the meteors. The parent of a text is hidden if its amount is 0.
  Ref<Visual> m_goldText;
  Ref<Visual> m_dustText;
  Ref<Visual> m_gemsText;

  int32_t m_numMeteors = 0;  // meteors that still have unrevealed artifacts
  bool m_skipClose = false;
  Ref<CrystalInspectionUI> m_crystalInspectionUI;
  Ref<CrystalRewardEntry> m_lastCrystalClicked;
  Ref<DMBoosterTemplate> m_boosterTemplate;  // of the offer that is shown on closing; may be null
  std::function<void()> m_onClosed;
};

}  // namespace qorv
