// Asks the player to rate the game in the platform's store. ShouldShow allows it after the player has completed the
// Fortress and received a rare safe, at most once in 48 hours, and not again after a rating. Opened by
// MarketingManager.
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

  static PromptLocation CurrentPrompt;  // the latest event; only RareSafeAward allows the prompt
  static bool ShouldShow();
  static void Reset();  // deletes the record of earlier prompts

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
