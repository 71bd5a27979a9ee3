/*
 * Moves the number in a label towards its final value by real time. Run starts the animation and
 * OnFrame advances it; the end of the time, a tap and hiding all go through Finish. Show records
 * each displayed number, from which RunTo continues.
 */
#include "ui/widgets/Counter.h"

#include <utility>

#include "engine/screen/Label.h"
#include "foundation/text/NumberFormat.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/MaskableGraphic_Extension.h"

namespace qorv {

QORV_DESCRIBE(Counter) {
  type.Add("prefix", &Self::m_prefix);
  type.Add("argument", &Self::m_argument);
  type.Add("seconds", &Self::m_seconds);
  QORV_FIELDS(onEnd);
  QORV_METHODS(Finish);
}

Counter::Counter() = default;
Counter::~Counter() = default;

void Counter::Set(int64_t a_value) {
  m_isRunning = false;
  m_value = a_value;
  Show(a_value);
}

void Counter::Run(int64_t a_from, int64_t a_to) {
  m_from = a_from;
  m_value = a_to;
  m_begin = Clock::Real();
  m_isRunning = true;
  Show(a_from);
  // A component that is not running gets no frames to count in, so the run ends at once, still
  // raising onEnd.
  if (a_from == a_to || !Running()) Finish();
}

void Counter::Finish() {
  // The flag is cleared first, so onEnd is raised once per run and its handler can start the next.
  if (!std::exchange(m_isRunning, false)) return;
  Show(m_value);
  onEnd.Raise();
}

void Counter::OnFrame() {
  if (!m_isRunning) return;
  const double share = m_seconds > 0 ? (Clock::Real() - m_begin) / m_seconds : 1;
  if (share >= 1) return Finish();
  // Runs fast at first and slows down, so that the last digits are readable.
  const double left = (1 - share) * (1 - share);
  // From 0 to 100, half of the time leaves 0.25 of the distance and shows 75. Subtracting as
  // double avoids integer overflow between distant values.
  Show(m_value - static_cast<int64_t>((static_cast<double>(m_value) - static_cast<double>(m_from)) * left));
}

void Counter::Show(int64_t a_value) {
  m_shown = a_value;
  const std::string text = m_prefix + FormatNumber(a_value, "N0", Culture::Current());
  const Ref<Label> label = Get<Label>();
  if (!m_argument.empty()) {
    MaskableGraphic_Extension::SetMadlibArgs(label, m_argument, text, true);
  } else if (label) {
    label->SetText(text);
  }
}

}  // namespace qorv
