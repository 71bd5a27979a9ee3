/*
 * Samples two memory counters on each frame, keeps statistics on them and can unload unused
 * content on request. MemoryDisplay passes each frame to two MemVal objects, which do the sums and
 * rebuild their texts only when the interval has ended. A reset logs the values before it clears
 * them. Free starts ReleaseAsync, a coroutine guarded by the static flag IsReleasing, so that all
 * displays share one release at a time.
 */
#include "console/MemoryDisplay.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "console/OverlayColumn.h"
#include "engine/content/Content.h"
#include "engine/device/Device.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/device/OS.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

QORV_DESCRIBE(MemoryDisplay) {
  QORV_METHODS(SetEnabled);
}

LogSubSystem& MemoryDisplay::SubSys = LogSubSystem::Create("MEM", LogLevel::All);
bool MemoryDisplay::IsReleasing = false;

using MemVal = MemoryDisplay::MemVal;

// --- MemVal ---

MemVal::MemVal(std::string a_label, GetMemoryHandler a_getMemory, int64_t a_yellowThreshold, int64_t a_redThreshold)
    : Label(std::move(a_label)),
      GetMemory(a_getMemory),
      YellowThreshold(a_yellowThreshold),
      RedThreshold(a_redThreshold) {}

// Adds one sample. Raising m_count before the division keeps the divisor above zero, also for the
// first sample after Reset. The average is in whole bytes; the remainder is dropped.
void MemVal::Update(bool a_internvalUpdate) {
  m_current = GetMemory();
  m_total += m_current;
  m_average = m_total / ++m_count;
  m_high = std::max(m_current, m_high);
  m_low = std::min(m_current, m_low);
  if (!a_internvalUpdate) return;
  CurrentLabel = MemToString(m_current);
  AverageLabel = MemToString(m_average);
  HighLabel = MemToString(m_high);
  LowLabel = MemToString(m_low);
}

void MemVal::Reset() {
  // Takes a last sample first, so that the log shows real extremes and not the start values of
  // m_low and m_high, even if no frame has been measured since the previous reset.
  Update(true);
  log::Final(SubSys.Status() + ToString());
  m_total = 0;
  m_count = 0;
  m_average = 0;
  m_high = std::numeric_limits<int64_t>::min();
  m_low = std::numeric_limits<int64_t>::max();
}

// A value equal to a threshold already gets the worse color: for RM, 199 MB is green, 200 MB
// yellow and 250 MB red.
Color MemVal::GetColor(int64_t a_memvalue) const {
  if (a_memvalue < YellowThreshold) return OverlayColumn::Green;
  return a_memvalue < RedThreshold ? OverlayColumn::Yellow : OverlayColumn::Red;
}

bool MemVal::Draw(Rect a_area, const char* a_button) const {
  OverlayColumn column(a_area);
  column.Line(Label + " = " + CurrentLabel, GetColor(m_current), true);
  column.Line("AVG = " + AverageLabel, GetColor(m_average), true);
  column.Line("LOW = " + LowLabel, GetColor(m_low), true);
  column.Line("HIGH = " + HighLabel, GetColor(m_high), true);
  return column.Button(a_button);
}

std::string MemVal::MemToString(int64_t a_memvalue) {
  return Fill("{0:#,###.0}", static_cast<double>(a_memvalue) / MB);
}
std::string MemVal::ToString() const {
  return Fill("{0} Average[{1}] Low[{2}] High[{3}]", Label, MemToString(m_average), MemToString(m_low),
              MemToString(m_high));
}

// --- MemoryDisplay ---

MemoryDisplay::MemoryDisplay()
    : m_resident("RM", &OS::GetResidentSize, 200 * MB, 250 * MB),
      m_virtual("VM", &OS::GetVirtualSize, 700 * MB, 1000 * MB) {}

void MemoryDisplay::OnCreated() {
  if (!Owner().Parent()) Owner().KeepAcrossScenes();
}

void MemoryDisplay::OnFrame() {
  m_timeLeft -= Clock::RealStep();
  const bool hasEnded = m_timeLeft <= 0;
  m_resident.Update(hasEnded);
  m_virtual.Update(hasEnded);
  if (hasEnded) m_timeLeft = UPDATE_INTERVAL;
}

void MemoryDisplay::OnDebugPanel() {
  if (m_resident.Draw({10, 10, 210, 155}, "Reset")) ResetValues();
  if (m_virtual.Draw({225, 10, 210, 155}, "Free")) Free();
}

void MemoryDisplay::ResetValues() {
  log::Final(SubSys.Status() + ToString());
  m_resident.Reset();
  m_virtual.Reset();
}

void MemoryDisplay::OnDestroyed() {
  if (m_resident.Current() == 0) return;  // the display was never enabled
  log::Final(SubSys.Status() + ToString());
}

void MemoryDisplay::Free() {
  if (!IsReleasing && Device::Facts().playing) Runnable::Run(ReleaseAsync(), "ReleaseAsync");
}

Routine MemoryDisplay::ReleaseAsync() {
  if (IsReleasing || !Device::Facts().playing) co_return;
  // Ties the flag to the lifetime of the coroutine's local variables. It is cleared when the
  // routine ends, when an exception leaves it, and when the suspended coroutine is destroyed.
  // Otherwise, a release that was broken off would block all later ones.
  struct Releasing {
    Releasing() { IsReleasing = true; }
    ~Releasing() { IsReleasing = false; }
  } const releasing;

  const int64_t residentBefore = OS::GetResidentSize();
  const int64_t virtualBefore = OS::GetVirtualSize();
  log::Final(SubSys.Status() + "Before free = " + ToString(residentBefore, virtualBefore));
  const Ref<Operation> sweep = Content::UnloadUnused();
  co_await Done(sweep);
  const int64_t residentAfter = OS::GetResidentSize();
  const int64_t virtualAfter = OS::GetVirtualSize();
  // The difference is after minus before, so freed memory shows as a negative number: 50 MB less
  // appears as "-48.8 MB".
  log::Final(SubSys.Status() + "After free = " + ToString(residentAfter, virtualAfter) +
             "    diff = " + ToString(residentAfter - residentBefore, virtualAfter - virtualBefore));
}

// --- Formatting ---

std::string MemoryDisplay::ToString() const {
  return m_resident.ToString() + " " + m_virtual.ToString();
}
std::string MemoryDisplay::ToString(int64_t a_resident, int64_t a_virtual) {
  return Fill("[ R: {0} / V: {1} ]", ToAbbreviatedString(a_resident, 1024, false),
              ToAbbreviatedString(a_virtual, 1024, false));
}

std::string MemoryDisplay::ToAbbreviatedString(int64_t a_bytes, int64_t a_basis, bool a_suppressNegativeValue) {
  static constexpr std::array c_units{"B", "KB", "MB", "GB", "TB", "PB", "EB", "ZB", "YB"};
  // Zero must leave here, since its logarithm is minus infinity and cannot become an index.
  if (a_bytes == 0 || (a_bytes < 0 && a_suppressNegativeValue)) return "0";
  if (a_bytes == std::numeric_limits<int64_t>::max()) return "Max";
  const auto bytes = static_cast<double>(a_bytes);
  const auto basis = static_cast<double>(a_basis);
  // The whole part of the logarithm selects the unit, and the limit below keeps it inside c_units.
  // With a basis of 1024, 1536 bytes give power 1, so 1536 / (1024 * 1024) * 1000 yields "1.5 KB".
  // a_basis must be greater than 1.
  const auto power = static_cast<size_t>(std::log(std::abs(bytes)) / std::log(basis));
  const size_t unit = std::min(power, c_units.size() - 1);
  return Fill("{0:#.#} {1}", bytes / std::pow(basis, static_cast<double>(unit + 1)) * 1000, c_units[unit]);
}

}  // namespace qorv
