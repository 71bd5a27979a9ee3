/*
 * Turns a pair of counts into a fill, a text and animator values. The public setters pass through
 * UpdateProgressBarFill, which limits the fill and chooses the colours from m_maxxedOut and from
 * whether the bar is full. The fill itself is kept in m_bar, so fillAmount is 0 without one.
 */
#include "ui/widgets/QorvProgressBar.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "platform/scene/Control_Extensions.h"
#include "ui/base/UIUtils.h"
#include "ui/widgets/QVControls.h"

namespace qorv {

QORV_DESCRIBE(QorvProgressBar) {
  QORV_FIELDS(m_showPulseWhenFull, m_controlTextOutlineColor, m_normalColor, m_fullColor, m_maxColor,
              m_normalTextOutlineColor, m_fullTextOutlineColor, m_maxTextOutlineColor, m_bar, m_pulseGO, m_text,
              m_textOutline, m_animator);
}

QorvProgressBar::QorvProgressBar() = default;
QorvProgressBar::~QorvProgressBar() = default;

void QorvProgressBar::OnStarted() {
  // A value set before the start must not be overwritten with an empty bar.
  if (!m_valueRecieved) UpdateProgressBarEmpty();
}

float QorvProgressBar::fillAmount() const {
  return m_bar ? m_bar->FillAmount() : 0;
}

void QorvProgressBar::UpdateProgressBarFill(float a_fill) {
  m_valueRecieved = true;
  const float fill = std::clamp(a_fill, 0.0f, 1.0f);
  const bool isFull = fill >= 1;
  if (m_bar) m_bar->SetFillAmount(fill);
  if (m_maxxedOut) {
    Graphic_Extension::SetColor(m_bar, m_maxColor);
    if (m_controlTextOutlineColor) Shadow_Extension::SetEffectColor(m_textOutline, m_maxTextOutlineColor);
  } else {
    Graphic_Extension::SetColor(m_bar, isFull ? m_fullColor : m_normalColor);
    Shadow_Extension::SetEffectColor(m_textOutline, isFull ? m_fullTextOutlineColor : m_normalTextOutlineColor);
  }
  UIUtils::SetActive(m_pulseGO, !m_maxxedOut && isFull && m_showPulseWhenFull);
}

void QorvProgressBar::UpdateProgressBar(int32_t a_current, int32_t a_total, bool a_animate) {
  m_current = a_current;
  m_total = a_total;
  // 5 of 10 gives 0.5. With a total of 0, a positive a_current gives infinity, which is later
  // clamped to 1.
  const float fill = static_cast<float>(a_current) / static_cast<float>(a_total);
  UpdateProgressBarFill(std::isnan(fill) ? 0 : fill);  // 0 / 0 is NaN
  UIUtils::SetText(m_text, LocSettings::Current().ProgressAmount());
  UIUtils::SetMadlibArgs(m_text, "AMT", a_current, false);
  UIUtils::SetMadlibArgs(m_text, "TOTAL", a_total, true);
  if (a_animate) UIUtils::SetTrigger(m_animator, "tIncrement");
  UIUtils::SetBool(m_animator, "bIsMax", a_current >= a_total);
}

void QorvProgressBar::IncrementProgressBarBy(int32_t a_amount, bool a_animate) {
  // The total is not a limit: 9 of 10 increased by 3 passes on 12 of 10, with the fill clamped to
  // 1.
  UpdateProgressBar(m_current + a_amount, m_total, a_animate);
}

void QorvProgressBar::UpdateProgressBarEmpty() {
  // m_current and m_total are left as they were, so a later increment continues from them.
  UpdateProgressBarFill(0);
  UIUtils::SetText(m_text, LocSettings::Current().Nothing());
}

void QorvProgressBar::CopyProgressBar(const QorvProgressBar& a_other) {
  UpdateProgressBarFill(a_other.fillAmount());
  UpdateProgressBar(a_other.current(), a_other.total(), false);
}

void QorvProgressBar::SetMaxxedOut(bool a_isMaxxedOut) {
  // Set first, because UpdateProgressBarFill picks the colours by it. When it is turned off, the
  // bar keeps its fill and gets the normal or full colour again.
  m_maxxedOut = a_isMaxxedOut;
  UpdateProgressBarFill(a_isMaxxedOut ? 1 : fillAmount());
  if (!a_isMaxxedOut) return;
  UIUtils::SetText(m_text, LocSettings::Current().Nothing());  // clears the text
}

}  // namespace qorv
