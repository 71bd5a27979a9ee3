// Displays which crate the player gets for each band of average stars, and in which band the player is.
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
  void Open(int32_t a_bandTier);  // displays only the crate of this band
  void OnCloseClicked();
  // a_fillAmounts is the bar to copy. a_elo is an average of stars (float) or a rating (int32_t).
  void SetPlayerInfo(int32_t a_bandIndex, float a_elo, const Pictures& a_fillAmounts);
  void SetPlayerInfo(int32_t a_bandIndex, int32_t a_elo, const Pictures& a_fillAmounts);
  void SetPlayerInfo(int32_t a_bandIndex, const Pictures& a_fillAmounts);

  void OnEnabled() override;

 private:
  // Set by the .tree file.
  std::vector<Ref<SafeSlot>> m_info;  // one per band
  Ref<ScreenRect> m_PlayerScoreRectTrans;
  Ref<Label> m_PlayerScoreText;
  std::vector<Ref<Picture>> m_bandFillImages;
  std::vector<Ref<Label>> m_infoBandThresholdTexts;
  Ref<Label> m_playerOverallScoreText;

  bool m_initStarted = false;
};

}  // namespace qorv
