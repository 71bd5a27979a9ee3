/*
 * Shows one popup for a value row and replaces or refuses it when another row is tapped. Init
 * compares the request with the shared m_current, closes the popup found there, fills in the texts
 * and takes the input focus. Closing runs in two steps: ForceClose gives the focus back and starts
 * the animation, then Animator_OnCloseComplete destroys the object. Touches count only after
 * Animator_OnExpandComplete, whereas a display change or a loss of focus can close the popup
 * earlier.
 */
#include "ui/army/UnitStatDetailsUI.h"

#include "client/input/InputManager.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"
#include "ui/army/StatBlockData.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/widgets/QVControls.h"

namespace qorv {

// The .tree and .graph files reach these members by name, so renaming one here means changing
// those files too.
QORV_DESCRIBE(UnitStatDetailsUI) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_animator, m_bonusBlock, m_baseValueText, m_crystalModValueText, m_icon, m_labelText, m_descriptionText);
  type.Method("Animator_OnExpandComplete", &Self::Animator_OnExpandComplete).With(New<AwaitedCall>());
  type.Method("Animator_OnCloseComplete", &Self::Animator_OnCloseComplete).With(New<AwaitedCall>());
}

// Shared by all instances. It stays set while a popup plays its closing animation and is cleared
// only when that popup is destroyed.
Ref<UnitStatDetailsUI> UnitStatDetailsUI::m_current;

UnitStatDetailsUI::UnitStatDetailsUI() = default;
UnitStatDetailsUI::~UnitStatDetailsUI() = default;

void UnitStatDetailsUI::Init(const StatInfo& a_statInfo, Enums::StatBlockSource a_source,
                             const Ref<MadlibBlock>& a_tooltipMadlibs, FixedValue a_baseValue,
                             FixedValue a_crystalModValue) {
  // The same value is recognised by the address of its StatInfo plus its source, so callers must
  // pass the same StatInfo object each time. This check runs before m_current changes, so the open
  // popup stays current when the new one destroys itself.
  if (m_current && m_current->m_statInfo == &a_statInfo && m_current->Source == a_source) {
    Destroy(&Owner());
    return;
  }
  // The old popup must be told to close before m_current is overwritten, as no other reference to
  // it is kept here. It lives on until its closing animation ends.
  if (m_current) m_current->ForceClose();
  m_current = this;
  ShowBonus(a_baseValue, a_crystalModValue);
  SpriteDisplayData::UpdateImage(m_icon, a_statInfo.Icon());
  UIUtils::SetText(m_labelText, a_statInfo.Title());
  // Without a tooltip text the description keeps whatever it already shows.
  if (const Ref<LocalizationText>& tooltip = a_statInfo.TooltipText()) {
    const std::string text = a_tooltipMadlibs ? tooltip->GetStringWithFormat(*a_tooltipMadlibs) : tooltip->Text();
    UIUtils::SetMadlibArgs(m_descriptionText, LocSettings::GENERIC_MESSAGE_MADLIB, text, true);
  }
  Source = a_source;
  m_statInfo = &a_statInfo;
  if (InputManager::HasInstance()) InputManager::Instance()->GiveFocus(this);
}

// The split into base and bonus is shown only if both parts are nonzero. With base 100 and
// crystals 20 the block is active and shows 100 and 20; with base 0 and crystals 20 it is hidden
// and the bonus text is set to 0.
void UnitStatDetailsUI::ShowBonus(FixedValue a_baseValue, FixedValue a_crystalModValue) {
  m_isModded = a_baseValue != FixedValue::ZERO && a_crystalModValue != FixedValue::ZERO;
  UIUtils::SetActive(m_bonusBlock, m_isModded);
  const char* number = LocSettings::GENERIC_NUMBER_MADLIB;
  if (m_isModded) UIUtils::SetMadlibArgs(m_baseValueText, number, a_baseValue.ToFloat(), true);
  const FixedValue bonus = m_isModded ? a_crystalModValue : FixedValue::ZERO;
  UIUtils::SetMadlibArgs(m_crystalModValueText, number, bonus.ToFloat(), true);
}

void UnitStatDetailsUI::OnCreated() {
  Display::OnChanged.AddWhileRunning(this, &UnitStatDetailsUI::ForceClose);  // its row moves
}

// Until the expand animation has finished, m_allowClose is false and touches are ignored, so a
// finger still down from opening the popup does not close it at once.
void UnitStatDetailsUI::OnFrame() {
  if (m_allowClose && !m_closing && (Input::Down() || !Input::Fingers().empty())) ForceClose();
}

// Can be called repeatedly: m_closing lets only the first call through. The object is not
// destroyed here but by Animator_OnCloseComplete, so the animation needs to reach that call.
void UnitStatDetailsUI::ForceClose() {
  if (m_closing) return;
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
  m_allowClose = true;
  m_closing = true;
  UIUtils::SetBool(m_animator, "Show", false);
}

void UnitStatDetailsUI::Animator_OnExpandComplete() {
  m_allowClose = true;
}
void UnitStatDetailsUI::Animator_OnCloseComplete() {
  Destroy(&Owner());
}

// Also gives up the focus when the object is destroyed without ForceClose, for example together
// with its parent.
void UnitStatDetailsUI::OnDestroyed() {
  if (InputManager::HasInstance()) InputManager::Instance()->UIClosed(this);
  // A replaced popup is destroyed after its successor has become m_current. Without the comparison
  // it would clear the successor's entry, and a second popup could then open beside it.
  if (m_current.Peek() == this) m_current = nullptr;
}

}  // namespace qorv
