#include "ui/ranks/PVPMessageUI.h"

#include "analytics/events/QorvAnalytics.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "foundation/math/Chance.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/offers/DMOfferUI.h"
#include "ui/ranks/PVPMessageSettings.h"
#include "ui/widgets/QorvInputField.h"

namespace qorv {

QORV_DESCRIBE(PVPMessageUI) {
  QORV_FIELDS(m_inputField, m_didiImage, m_titleText);
  QORV_METHODS(OnCycleMessageButton, OnContinueButton, OnCloseButton, OnEndEdit);
}

PVPMessageUI::PVPMessageUI() = default;
PVPMessageUI::~PVPMessageUI() = default;

void PVPMessageUI::OnStarted() {
  if (m_inputField) m_validator = m_inputField->AddValidator(InputFieldValidator::Get());
}
void PVPMessageUI::OnDestroyed() {
  if (m_inputField) m_inputField->RemoveValidator(m_validator);
  if (UIRenderTextureCamera::HasInstance()) UIRenderTextureCamera::Instance()->CleanUp();
}

void PVPMessageUI::Init(bool a_victory, const std::string& a_opponentTownName) {
  m_victory = a_victory;
  if (m_inputField) m_inputField->SetText("");
  const LocSettings& texts = LocSettings::Current();
  UIUtils::SetText(m_titleText, a_victory ? texts.VictoryPVPMessageTitle() : texts.FailurePVPMessageTitle());
  UIUtils::SetMadlibArgs(m_titleText, "NAME", Value(EscapeTags(a_opponentTownName)), true);
  CycleMessage();
  if (UIRenderTextureCamera* stage = UIRenderTextureCamera::Instance()) stage->ShowDidi(true, 0, false, false);
  Start(LoadDidiCR(m_didiImage));
}

Routine PVPMessageUI::LoadDidiCR(const Ref<Picture>& a_portrait) {
  return DMOfferUI::LoadDidiCR(a_portrait);
}

// --- Message ---

void PVPMessageUI::CycleMessage() {
  const PVPMessageSettings& settings = GameSettings::PVPMessages();
  std::vector<int32_t>& bag = m_victory ? m_victoryMessageIndexes : m_failureMessageIndexes;
  if (bag.empty()) {
    const int32_t count = m_victory ? settings.VictoryMessageCount() : settings.FailureMessageCount();
    for (int32_t i = 0; i < count; ++i) bag.push_back(i);
  }
  if (bag.empty()) return;
  const auto drawn = bag.begin() + Chance::Integer(0, static_cast<int>(bag.size()));
  const int32_t index = *drawn;
  bag.erase(drawn);
  PopulateInputField(m_victory ? settings.GetVictoryMessage(index) : settings.GetFailureMessage(index));
}
void PVPMessageUI::PopulateInputField(const PVPMessageInfo* a_info) {
  if (!a_info) return;
  m_messageId = a_info->Id();
  if (m_inputField && a_info->Message()) m_inputField->SetText(a_info->Message()->ToString());
}
void PVPMessageUI::OnCycleMessageButton() {
  CycleMessage();
  ++m_refreshCount;
}
void PVPMessageUI::OnEndEdit(const std::string& /*a_message*/) {
  m_messageId = -1;
}

void PVPMessageUI::UploadMessage() const {
  const GameInstance* game = Current::Game();
  if (game) game->Combat->SetPVPCombatMessage(m_messageId, m_inputField ? m_inputField->Text() : "");
  QorvAnalytics::PVPMessageUsed(m_refreshCount, m_messageId < 1);
}
void PVPMessageUI::OnCloseButton() {
  m_messageId = -1;
  if (m_inputField) m_inputField->SetText("");
  BackButtonClicked();
}
void PVPMessageUI::BackButtonClicked() {
  UploadMessage();
  DestroySelf();
}

}  // namespace qorv
