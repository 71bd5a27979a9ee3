// Asks the player to rate the game in the device's store, and knows when it may: once he has taken the Fortress, after
// a rare safe, and not twice within two days. The marketing manager opens it.
#pragma once

#include <cstdint>
#include <functional>

#include "analytics/marketing/MarketingManager.h"
#include "ui/base/QorvBaseUI.h"

namespace qorv {

class RateTheGame final : public QorvBaseUI, public MarketingManager::IRateAppUI {
  QORV_TYPE(RateTheGame, QorvBaseUI)
 public:
  enum class PromptLocation : int32_t { None, PvPLevelUp, RareSafeAward };
  static constexpr int32_t HoursBetweenPrompts = 48;

  static PromptLocation CurrentPrompt;  // where the next one may come from
  static bool ShouldShow();
  static void Reset();  // as if he had never been asked

  void SetRateTheApp(std::function<void()> a_rateTheApp) override { m_rateTheApp = std::move(a_rateTheApp); }
  void OnConfirmClicked();
  void OnDeclineClicked() { BackButtonClicked(); }

  void OnEnabled() override;

 protected:
  void FinishClose() override;

 private:
  std::function<void()> m_rateTheApp;
};
QORV_ENUM(RateTheGame::PromptLocation)

}  // namespace qorv
