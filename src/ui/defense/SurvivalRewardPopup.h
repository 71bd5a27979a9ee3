// Tells for each band of star averages which crate it brings, and where the player stands.
#pragma once

#include <vector>

#include "ui/base/QorvBaseUI.h"

namespace qorv {

class Label;
class Picture;
class SafeSlot;
class ScreenRect;

class SurvivalRewardPopup final : public QorvBaseUI {
  QORV_TYPE(SurvivalRewardPopup, QorvBaseUI)
 public:
  using Pictures = std::vector<Ref<Picture>>;

  SurvivalRewardPopup();
  ~SurvivalRewardPopup() override;

  void Init();
  void Open(int32_t a_bandTier);  // with that band's crate alone
  void OnCloseClicked();
  // a_fillAmounts: the bar that this one copies. The score is an average of stars, or a rating.
  void SetPlayerInfo(int32_t a_bandIndex, float a_elo, const Pictures& a_fillAmounts);
  void SetPlayerInfo(int32_t a_bandIndex, int32_t a_elo, const Pictures& a_fillAmounts);
  void SetPlayerInfo(int32_t a_bandIndex, const Pictures& a_fillAmounts);

  void OnEnabled() override;

 private:
  // Set in the tree.
  std::vector<Ref<SafeSlot>> m_info;  // by band
  Ref<ScreenRect> m_PlayerScoreRectTrans;
  Ref<Label> m_PlayerScoreText;
  std::vector<Ref<Picture>> m_bandFillImages;
  std::vector<Ref<Label>> m_infoBandThresholdTexts;
  Ref<Label> m_playerOverallScoreText;

  bool m_initStarted = false;
};

}  // namespace qorv
