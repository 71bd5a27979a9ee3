#include "ui/base/boxes/ConfirmUI.h"

#include "client/input/InputManager.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/ResourceSettings.h"

namespace qorv {

QORV_DESCRIBE_ENUM(ConfirmUI::ConfirmType) {
  QORV_MEMBERS(ConfirmUI::ConfirmType, Remove, Sell, Cleanse, Confirm, Continue);
}

QORV_DESCRIBE(ConfirmUI) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_descriptionText, m_currencyIcon, m_currencyAmountText, m_currencyObject, m_confirmButtonText,
              m_blueAnimator, m_confirmAnimator);
  QORV_METHODS(OnConfirmClicked, OnCancelClicked, Close);
}

ConfirmUI::ConfirmUI() = default;
ConfirmUI::~ConfirmUI() = default;

ConfirmUI* ConfirmUI::CreateConfirmUICurrencyNormal(const Ref<LocalizationText>& a_description, ConfirmType a_type,
                                                    Enums::RTYPE a_currencyType, int32_t a_amount,
                                                    NormalCallback a_onPurchase, Callback a_onCancel,
                                                    const std::string& a_accessPoint) {
  return CreateConfirmUICurrencyPayThrough(a_description, a_type, a_currencyType, a_amount, true, nullptr,
                                           std::move(a_onPurchase), std::move(a_onCancel), a_accessPoint);
}

ConfirmUI* ConfirmUI::CreateConfirmUICurrencyPayThrough(const Ref<LocalizationText>& a_description, ConfirmType a_type,
                                                        Enums::RTYPE a_currencyType, int32_t a_amount,
                                                        bool a_hasPayThroughMinimum, PayThroughCallback a_onPayThrough,
                                                        NormalCallback a_onPurchase, Callback a_onCancel,
                                                        const std::string& a_accessPoint) {
  UIManager* manager = UIManager::Instance();
  ConfirmUI* popup = manager ? manager->OpenUI<ConfirmUI>(GameSettings::Screens().ConfirmUITID()) : nullptr;
  if (!popup) return nullptr;
  popup->Owner().MoveLast();
  popup->InitCommon(a_description, a_type, nullptr, std::move(a_onCancel));
  popup->OnPayThroughCallback = std::move(a_onPayThrough);
  popup->OnNormalPurcaseCallback = std::move(a_onPurchase);
  popup->m_hasPayThroughMinimum = a_hasPayThroughMinimum;
  popup->m_currencyType = a_currencyType;
  popup->m_currencyAmount = a_amount;
  popup->m_accessPoint = a_accessPoint;

  SpriteDisplayData::UpdateImage(popup->m_currencyIcon,
                                 GameSettings::Resources().GetResourceIcon(a_currencyType, true));
  UIUtils::SetMadlibArgs(popup->m_currencyAmountText, "NUM", a_amount, true);
  UIUtils::SetActive(popup->m_currencyObject, true);
  return popup;
}

void ConfirmUI::InitNoCurrency(const Ref<LocalizationText>& a_description, ConfirmType a_type, Callback a_onConfirm,
                               Callback a_onCancel) {
  InitCommon(a_description, a_type, std::move(a_onConfirm), std::move(a_onCancel));
  OnPayThroughCallback = nullptr;
  OnNormalPurcaseCallback = nullptr;
  m_hasPayThroughMinimum = true;
  m_currencyType = Enums::RTYPE::NONE;
  UIUtils::SetActive(m_currencyObject, false);
}

void ConfirmUI::InitCommon(const Ref<LocalizationText>& a_description, ConfirmType a_type, Callback a_onConfirm,
                           Callback a_onCancel) {
  UIUtils::SetText(m_descriptionText, a_description);
  if (a_type >= ConfirmType::Remove && a_type <= ConfirmType::Continue) {
    UIUtils::SetText(m_confirmButtonText, New<LocalizationText>("Buttons", Value(a_type).ToText()));
  }
  if (a_type == ConfirmType::Cleanse && m_blueAnimator && m_confirmAnimator) {
    m_confirmAnimator->SetGraph(m_blueAnimator);
  }
  OnConfirm = std::move(a_onConfirm);
  OnCancel = std::move(a_onCancel);
  CancelsOnBack = false;
}

void ConfirmUI::OnConfirmClicked() {
  const Ref<ConfirmUI> popup = this;
  const auto onNormal = [popup](Enums::RTYPE a_type, int32_t a_amount) {
    if (popup) popup->CurrencyNormalCallback(a_type, a_amount);
  };
  const auto onDecline = [popup] {
    if (popup) popup->OnCancelClicked();
  };
  if (OnPayThroughCallback) {
    RMTPurchasePrompt::QueryPurchasePayThrough(
        m_currencyType, m_currencyAmount, m_hasPayThroughMinimum, m_accessPoint,
        [popup](PayThroughTemplate& a_template, int32_t a_primaryAmount, int32_t a_secondaryAmount) {
          if (popup) popup->CurrencyPayThroughCallback(a_template, a_primaryAmount, a_secondaryAmount);
        },
        onNormal, onDecline);
  } else if (OnNormalPurcaseCallback) {
    RMTPurchasePrompt::QueryPurchaseNormal(m_currencyType, m_currencyAmount, m_accessPoint, onNormal, onDecline);
  } else if (const Callback onConfirm = OnConfirm) {
    onConfirm();
  } else {
    OnCancelClicked();
  }
}

void ConfirmUI::OnCancelClicked() {
  if (const Callback onCancel = OnCancel) onCancel();
  Close();
}

void ConfirmUI::CurrencyNormalCallback(Enums::RTYPE a_type, int32_t a_amount) {
  if (const NormalCallback onPurchase = OnNormalPurcaseCallback) onPurchase(a_type, a_amount);
  Close();
}
void ConfirmUI::CurrencyPayThroughCallback(PayThroughTemplate& a_template, int32_t a_primaryAmount,
                                           int32_t a_secondaryAmount) {
  if (const PayThroughCallback onPayThrough = OnPayThroughCallback) {
    onPayThrough(a_template, a_primaryAmount, a_secondaryAmount);
  }
  Close();
}

void ConfirmUI::CloseUI(bool /*a_force*/) {
  if (CancelsOnBack) {
    OnCancelClicked();
  } else {
    Close();
  }
}
void ConfirmUI::Close() {
  if (UIManager* manager = UIManager::Instance()) manager->CloseUI(this);
}

void ConfirmUI::OnEnabled() {
  if (InputManager::HasInstance()) InputManager::Instance()->GiveFocus(this);
}
void ConfirmUI::OnDisabled() {
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
}

}  // namespace qorv
