// Popup that asks the player to confirm a sale, a removal or a payment. If there is a cost that the player cannot
// afford, the confirm button offers to pay the missing part with another resource, or opens the shop.
#pragma once

#include <functional>
#include <string>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Animator;
class AnimatorGraph;
class Label;
class LocalizationText;
class LocalizedText;
class PayThroughTemplate;
class Picture;

class ConfirmUI final : public Component, public IQorvUIFocus {
  QORV_TYPE(ConfirmUI, Component)
 public:
  enum class ConfirmType : int32_t { Remove, Sell, Cleanse, Confirm, Continue };
  using Callback = std::function<void()>;
  // Called when the player has confirmed and can afford the cost. The callback must subtract it.
  using NormalCallback = std::function<void(Enums::RTYPE a_type, int32_t a_amount)>;
  // The same if the player pays the missing part with another resource: a_primaryAmount of the resource that the cost
  // is in, and a_secondaryAmount of the other one.
  using PayThroughCallback =
      std::function<void(PayThroughTemplate& a_template, int32_t a_primaryAmount, int32_t a_secondaryAmount)>;

  ConfirmUI();
  ~ConfirmUI() override;

  static ConfirmUI* CreateConfirmUICurrencyNormal(const Ref<LocalizationText>& a_description, ConfirmType a_type,
                                                  Enums::RTYPE a_currencyType, int32_t a_amount,
                                                  NormalCallback a_onPurchase, Callback a_onCancel,
                                                  const std::string& a_accessPoint);
  static ConfirmUI* CreateConfirmUICurrencyPayThrough(const Ref<LocalizationText>& a_description, ConfirmType a_type,
                                                      Enums::RTYPE a_currencyType, int32_t a_amount,
                                                      bool a_hasPayThroughMinimum, PayThroughCallback a_onPayThrough,
                                                      NormalCallback a_onPurchase, Callback a_onCancel,
                                                      const std::string& a_accessPoint);
  void InitNoCurrency(const Ref<LocalizationText>& a_description, ConfirmType a_type, Callback a_onConfirm,
                      Callback a_onCancel);

  // Called by the two buttons.
  void OnConfirmClicked();
  void OnCancelClicked();

  void CloseUI(bool a_force) override;
  void Close();

  void OnEnabled() override;
  void OnDisabled() override;

  Callback OnConfirm;
  Callback OnCancel;
  NormalCallback OnNormalPurcaseCallback;
  PayThroughCallback OnPayThroughCallback;
  bool CancelsOnBack = false;  // if true, the back key calls OnCancel

 private:
  void InitCommon(const Ref<LocalizationText>& a_description, ConfirmType a_type, Callback a_onConfirm,
                  Callback a_onCancel);
  void CurrencyNormalCallback(Enums::RTYPE a_type, int32_t a_amount);
  void CurrencyPayThroughCallback(PayThroughTemplate& a_template, int32_t a_primaryAmount, int32_t a_secondaryAmount);

  Ref<LocalizedText> m_descriptionText;
  Ref<Picture> m_currencyIcon;
  Ref<Label> m_currencyAmountText;
  Ref<SceneObject> m_currencyObject;
  Ref<LocalizedText> m_confirmButtonText;
  Ref<AnimatorGraph> m_blueAnimator;
  Ref<Animator> m_confirmAnimator;
  Enums::RTYPE m_currencyType = Enums::RTYPE::NONE;
  int32_t m_currencyAmount = 0;
  bool m_hasPayThroughMinimum = false;
  std::string m_accessPoint;
};

QORV_ENUM(ConfirmUI::ConfirmType)

}  // namespace qorv
