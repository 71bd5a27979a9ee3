/*
 * Describes a confirmation dialog, with its texts, currency display and animators, to the type
 * system. Each method apart from the constructor and destructor hands its own qualified name to
 * NotBuilt and does nothing else.
 */
#include "ui/base/ConfirmUI.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"

namespace qorv {

// The names listed here are the enumerators themselves, so a renamed one must be changed here as
// well, and a new one needs its own entry.
QORV_DESCRIBE_ENUM(ConfirmUI::ConfirmType) {
  QORV_MEMBERS(ConfirmUI::ConfirmType, Remove, Sell, Cleanse, Confirm, Continue);
}

// The string is the name by which a field is found, independent of the C++ member. Changing only
// the string breaks the link to data that uses it.
QORV_DESCRIBE(ConfirmUI) {
  type.Add("m_descriptionText", &Self::m_descriptionText);
  type.Add("m_currencyIcon", &Self::m_currencyIcon);
  type.Add("m_currencyAmountText", &Self::m_currencyAmountText);
  type.Add("m_currencyObject", &Self::m_currencyObject);
  type.Add("m_confirmButtonText", &Self::m_confirmButtonText);
  type.Add("m_blueAnimator", &Self::m_blueAnimator);
  type.Add("m_confirmAnimator", &Self::m_confirmAnimator);
}

ConfirmUI::ConfirmUI() = default;
ConfirmUI::~ConfirmUI() = default;

// There is no return statement although a pointer is promised, so this relies on NotBuilt not
// returning. The same holds for the other methods here that return a ConfirmUI.
ConfirmUI* ConfirmUI::CreateConfirmUICurrencyNormal(const Ref<LocalizationText>&, ConfirmType, Enums::RTYPE, int32_t,
                                                    NormalCallback, Callback, const std::string&) {
  NotBuilt("ConfirmUI::CreateConfirmUICurrencyNormal");
}
ConfirmUI* ConfirmUI::CreateConfirmUICurrencyPayThrough(const Ref<LocalizationText>&, ConfirmType, Enums::RTYPE,
                                                        int32_t, bool, PayThroughCallback, NormalCallback, Callback,
                                                        const std::string&) {
  NotBuilt("ConfirmUI::CreateConfirmUICurrencyPayThrough");
}
void ConfirmUI::InitNoCurrency(const Ref<LocalizationText>&, ConfirmType, Callback, Callback) {
  NotBuilt("ConfirmUI::InitNoCurrency");
}
void ConfirmUI::OnConfirmClicked() {
  NotBuilt("ConfirmUI::OnConfirmClicked");
}
void ConfirmUI::OnCancelClicked() {
  NotBuilt("ConfirmUI::OnCancelClicked");
}
void ConfirmUI::Close() {
  NotBuilt("ConfirmUI::Close");
}
void ConfirmUI::OnEnabled() {
  NotBuilt("ConfirmUI::OnEnabled");
}
void ConfirmUI::OnDisabled() {
  NotBuilt("ConfirmUI::OnDisabled");
}
// Takes both kinds of callback, PayThroughCallback and NormalCallback, along with the bool, so its
// parameters cover those of both CreateConfirmUICurrency methods.
ConfirmUI* ConfirmUI::Create(const Ref<LocalizationText>&, ConfirmType, Enums::RTYPE, int32_t, bool, PayThroughCallback,
                             NormalCallback, Callback, const std::string&) {
  NotBuilt("ConfirmUI::Create");
}
void ConfirmUI::InitCommon(const Ref<LocalizationText>&, ConfirmType, Callback, Callback) {
  NotBuilt("ConfirmUI::InitCommon");
}
void ConfirmUI::CurrencyNormalCallback(Enums::RTYPE, int32_t) {
  NotBuilt("ConfirmUI::CurrencyNormalCallback");
}
void ConfirmUI::CurrencyPayThroughCallback(PayThroughTemplate*, int32_t, int32_t) {
  NotBuilt("ConfirmUI::CurrencyPayThroughCallback");
}

}  // namespace qorv
