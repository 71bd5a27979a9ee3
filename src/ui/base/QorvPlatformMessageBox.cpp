#include "ui/base/QorvPlatformMessageBox.h"

#include "client/NotBuilt.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/economy/currency/ResourceCollection.h"

namespace qorv {

QORV_DESCRIBE_ENUM(QorvPlatformMessageBox::MessageBoxStyle) {
  QORV_MEMBERS(QorvPlatformMessageBox::MessageBoxStyle, Empty, Green, Yellow);
}

QORV_DESCRIBE(QorvPlatformMessageBox) {
  type.Add("m_titleLT", &Self::m_titleLT);
  type.Add("m_closeButton", &Self::m_closeButton);
  type.Add("m_scrollRect", &Self::m_scrollRect);
  type.Add("m_maxHeight", &Self::m_maxHeight);
  type.Add("m_yesText", &Self::m_yesText);
  type.Add("m_noText", &Self::m_noText);
  type.Add("m_confirmText", &Self::m_confirmText);
  type.Add("m_GenericText", &Self::m_GenericText);
  type.Add("m_currencyGO", &Self::m_currencyGO);
  type.Add("m_currencyIcon", &Self::m_currencyIcon);
  type.Add("m_currencyText", &Self::m_currencyText);
  type.Add("m_sellCurrencyGO", &Self::m_sellCurrencyGO);
  type.Add("m_sellCurrencyIcon", &Self::m_sellCurrencyIcon);
  type.Add("m_sellCurrencyText", &Self::m_sellCurrencyText);
  type.Add("m_BGImage", &Self::m_BGImage);
  type.Add("m_GreenBG", &Self::m_GreenBG);
  type.Add("m_GreenBGTitleTextColor", &Self::m_GreenBGTitleTextColor);
  type.Add("m_GreenBGTextColor", &Self::m_GreenBGTextColor);
  type.Add("m_YellowBG", &Self::m_YellowBG);
  type.Add("m_YellowBGTitleTextColor", &Self::m_YellowBGTitleTextColor);
  type.Add("m_YellowBGTextColor", &Self::m_YellowBGTextColor);
  type.Add("m_UpperGradient", &Self::m_UpperGradient);
  type.Add("m_LowerGradient", &Self::m_LowerGradient);
  type.Add("m_goldFX", &Self::m_goldFX);
  type.Add("m_prefabParent", &Self::m_prefabParent);
  type.Add("m_waitingForInternetTID", &Self::m_waitingForInternetTID);
}

QorvPlatformMessageBox::QorvPlatformMessageBox() = default;
QorvPlatformMessageBox::~QorvPlatformMessageBox() = default;

QorvPlatformMessageBox* QorvPlatformMessageBox::QorvOK(const Ref<LocalizationText>&, const Ref<LocalizationText>&,
                                                       Callback, const Ref<MadlibBlock>&, const Ref<MadlibBlock>&) {
  NotBuilt("QorvPlatformMessageBox::QorvOK");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::QorvOK(const Ref<LocalizationText>&, Callback,
                                                       const Ref<MadlibBlock>&) {
  NotBuilt("QorvPlatformMessageBox::QorvOK");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::QorvYesNo(const Ref<LocalizationText>&, const Ref<LocalizationText>&,
                                                          Callback, Callback, const Ref<MadlibBlock>&,
                                                          const Ref<MadlibBlock>&, const Ref<Texture>&, bool) {
  NotBuilt("QorvPlatformMessageBox::QorvYesNo");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::GreenRed(const Ref<LocalizationText>&, const Ref<LocalizationText>&,
                                                         const Ref<LocalizationText>&, const Ref<LocalizationText>&,
                                                         Callback, Callback, const Ref<MadlibBlock>&,
                                                         const Ref<MadlibBlock>&, const Ref<Texture>&, bool) {
  NotBuilt("QorvPlatformMessageBox::GreenRed");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::ConfirmCancel(const Ref<LocalizationText>&,
                                                              const Ref<LocalizationText>&, Callback,
                                                              const Ref<MadlibBlock>&, const Ref<MadlibBlock>&,
                                                              Callback, const Ref<Texture>&) {
  NotBuilt("QorvPlatformMessageBox::ConfirmCancel");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::SingleButtonDialog(const Ref<LocalizationText>&,
                                                                   const Ref<LocalizationText>&,
                                                                   const Ref<LocalizationText>&, Callback,
                                                                   const Ref<MadlibBlock>&, const Ref<MadlibBlock>&) {
  NotBuilt("QorvPlatformMessageBox::SingleButtonDialog");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::QorvInfo(const Ref<LocalizationText>&) {
  NotBuilt("QorvPlatformMessageBox::QorvInfo");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::QorvOKorAlt(const Ref<LocalizationText>&, const Ref<LocalizationText>&,
                                                            Callback, Callback, const Ref<MadlibBlock>&) {
  NotBuilt("QorvPlatformMessageBox::QorvOKorAlt");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::QorvOpsMessage(const Ref<LocalizationText>&, const std::string&) {
  NotBuilt("QorvPlatformMessageBox::QorvOpsMessage");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::QorvWaitingForInternet() {
  NotBuilt("QorvPlatformMessageBox::QorvWaitingForInternet");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::SetStyle(MessageBoxStyle) {
  NotBuilt("QorvPlatformMessageBox::SetStyle");
}
SceneObject* QorvPlatformMessageBox::AddInlinePrefab(int32_t) {
  NotBuilt("QorvPlatformMessageBox::AddInlinePrefab");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::ShowGoldFX() {
  NotBuilt("QorvPlatformMessageBox::ShowGoldFX");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::SetButtonsEnabled(bool) {
  NotBuilt("QorvPlatformMessageBox::SetButtonsEnabled");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::SetGreenButtonCurrency(const ResourceData&) {
  NotBuilt("QorvPlatformMessageBox::SetGreenButtonCurrency");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::SetSellCurrency(const ResourceData&) {
  NotBuilt("QorvPlatformMessageBox::SetSellCurrency");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::SetSellCurrency(int32_t, const Ref<Sprite>&) {
  NotBuilt("QorvPlatformMessageBox::SetSellCurrency");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::SetSellCurrency(int32_t, int32_t) {
  NotBuilt("QorvPlatformMessageBox::SetSellCurrency");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::SetEloChange(int32_t) {
  NotBuilt("QorvPlatformMessageBox::SetEloChange");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::DontResetResourcesOnClose() {
  NotBuilt("QorvPlatformMessageBox::DontResetResourcesOnClose");
}
void QorvPlatformMessageBox::InitMessageBox(const Ref<LocalizationText>&, const Ref<LocalizationText>&,
                                            const Ref<MadlibBlock>&, const Ref<MadlibBlock>&, const Ref<Texture>&, bool,
                                            const ButtonConfigs&) {
  NotBuilt("QorvPlatformMessageBox::InitMessageBox");
}
void QorvPlatformMessageBox::CloseUI(bool) {
  NotBuilt("QorvPlatformMessageBox::CloseUI");
}
bool QorvPlatformMessageBox::CloseButtonEnabled() const {
  NotBuilt("QorvPlatformMessageBox::CloseButtonEnabled");
}
void QorvPlatformMessageBox::SetCloseButtonEnabled(bool) {
  NotBuilt("QorvPlatformMessageBox::SetCloseButtonEnabled");
}
void QorvPlatformMessageBox::OnEnabled() {
  NotBuilt("QorvPlatformMessageBox::OnEnabled");
}
void QorvPlatformMessageBox::OnStarted() {
  NotBuilt("QorvPlatformMessageBox::OnStarted");
}
void QorvPlatformMessageBox::OnDisabled() {
  NotBuilt("QorvPlatformMessageBox::OnDisabled");
}
void QorvPlatformMessageBox::OnDestroyed() {
  NotBuilt("QorvPlatformMessageBox::OnDestroyed");
}
QorvPlatformMessageBox* QorvPlatformMessageBox::OpenBox() {
  NotBuilt("QorvPlatformMessageBox::OpenBox");
}
void QorvPlatformMessageBox::HideExtras() {
  NotBuilt("QorvPlatformMessageBox::HideExtras");
}
void QorvPlatformMessageBox::SetRow(const Ref<SceneObject>&, const Ref<Label>&, int32_t) {
  NotBuilt("QorvPlatformMessageBox::SetRow");
}
Routine QorvPlatformMessageBox::UpdateScrollRectCR() {
  NotBuilt("QorvPlatformMessageBox::UpdateScrollRectCR");
}

}  // namespace qorv
