// The weekly guild safe. Shows the safe that the player can open, the progress of the current week, or the time until
// the next week starts. Two nested instances list the contents of the current and the next tier.
//
// GuildChatView contains a small one and opens a large one as a popup.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/scene/Component.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class Animator;
class GuildSafe;
class GuildSafePackage;
class Label;
class LayoutGroup;
class LocalizedText;
class LootAmountsTemplate;
class LootTableRewards;
class Picture;
class PlayerGuildSafe;
class Routine;
class SafeTemplate;
class Sprite;

class GuildSafeView final : public Component {
  QORV_TYPE(GuildSafeView, Component)
 public:
  GuildSafeView();
  ~GuildSafeView() override;

  // Also shows the mascot. Returns null if the template does not exist.
  static GuildSafeView* Open(int32_t a_tid);

  std::function<void()> del_ProgressAnimationComplete;

  void ShowPopup(bool a_show);
  // Lists the contents of a safe. Both parameters may be null.
  void SetupInfoPanel(SafeTemplate* a_safe, LootAmountsTemplate* a_amounts);
  // Returns the time until the current week ends or, if it is over for the player, until the next one starts.
  static TimeSpan DisplayedTimeRemaining(const GuildSafe& a_safe);

  // --- Animation of new stars ---
  void InitForProgressAnimation(int32_t a_contribution);  // hides this number of stars until they are animated
  void AnimateStarImpact();                               // shows one hidden star
  void AnimateContributionProgress();                     // shows all hidden stars within one second
  Vector3 GetStarImpactPosition() const;

  // --- Buttons ---
  void OnCollectSafeClicked();
  void OnCloseGuildSafeInfoPopupClicked();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct Contents {
    SafeTemplate* safe = nullptr;
    LootAmountsTemplate* amounts = nullptr;
  };

  void OnGuildSafeUpdated();
  void OnOpenSafeShown(bool a_shown);
  void OnSafeOpened(bool a_isOpen);
  void UpdateView();
  void ShowCrate(const PlayerGuildSafe& a_crate);
  void ShowWeek(const GuildSafe& a_safe);
  void ShowProgress(const GuildSafe& a_safe);
  void ShowPicture(const GuildSafe& a_safe, bool a_isWaiting);
  void ShowStars(int32_t a_shown, int32_t a_target, float a_fill, bool a_isMaxed);
  void ShowPanels(const Contents& a_now, const Contents& a_next);
  void UpdateTime();
  Routine UpdateTimeCR();
  Routine AnimateProgressCR(float a_seconds);
  Routine DestroyLaterCR();
  // a_view is null if the player was removed from the guild before the rewards arrived.
  static void OnRewards(const Ref<GuildSafeView>& a_view, LootTableRewards* a_rewards, const Ref<SafeTemplate>& a_safe,
                        int32_t a_level);

  // Set by the .tree file.
  Ref<Animator> m_animator;
  Ref<Picture> m_safeImage;
  Ref<Animator> m_safeImageAnimator;
  Ref<Sprite> m_noSafeSprite;
  Ref<Label> m_safeNameText;
  Ref<Label> m_timeLeft;
  Ref<Label> m_timeToNextEvent;
  Ref<Label> m_tierText;
  Ref<Picture> m_progressBarStarIcon;
  Ref<Label> m_starsText;
  Ref<Picture> m_starsFillImage;
  Ref<LocalizedText> m_exclusionText;
  Ref<SceneObject> m_WaitingForEventGO;
  Ref<SceneObject> m_ProgressGO;
  Ref<SceneObject> m_CollectSafeGO;
  Ref<Animator> m_ProgressImpactAnimator;
  Ref<LayoutGroup> m_mainHLG;
  Ref<GuildSafeView> m_currentTierDetails;
  Ref<GuildSafeView> m_nextTierDetails;
  Ref<LocalizedText> m_goldRangeText;
  Ref<LocalizedText> m_tpRangeText;
  Ref<Label> m_numTokensText;
  Ref<SceneObject> m_tierZeroGO;
  Ref<SceneObject> m_regularItemsGO;
  Ref<SceneObject> m_extraTokensGO;
  Ref<Label> m_numRareTokensText;
  Ref<Label> m_numEpicTokensText;
  Ref<Label> m_numLegendaryTokensText;

  int32_t m_withheldContribution = 0;
  Ref<GuildSafePackage> m_cachedSafe;
};

}  // namespace qorv
