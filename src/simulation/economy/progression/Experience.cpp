/*
 * Keeps a town's points and level and compares them with one table of required points shared by
 * all instances. Adding points and gaining a level are separate steps: AddTownXpPoints leaves the
 * level alone, and LevelUp raises it by one if the points suffice. Both raise Changed with copies
 * from before and after.
 */
#include "simulation/economy/progression/Experience.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/ports/AnalyticsPort.h"

namespace qorv {

QORV_DESCRIBE(Experience) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_points, m_level, m_currentLevelPoints);
}

static std::vector<int32_t>& Ranges() {
  // The table starts with level 1 at 0 points, so a default Experience can be built before
  // SetDefaultRanges is called.
  static std::vector<int32_t> s_levelExpRanges{0};
  return s_levelExpRanges;
}

// A level above the table yields -1, which becomes 0 points; a level below 1 throws.
Experience::Experience(int32_t a_level) : m_points(std::max(0, RequiredPoints(a_level))), m_level(a_level) {}

Experience::Experience(const Experience& a_other)
    : Object(a_other), m_points(std::max(0, a_other.m_points)), m_level(a_other.m_level) {}

Experience::Experience(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

void Experience::SetPoints(int32_t a_points) {
  m_points = std::max(0, a_points);
}

void Experience::AddTownXpPoints(int32_t a_amount, int32_t a_source) {
  if (a_amount <= 0) return;
  const Experience before(*this);
  constexpr int64_t c_most = std::numeric_limits<int32_t>::max();
  // The 64-bit sum can't overflow: 2147483000 + 1000 is cut to 2147483647.
  SetPoints(static_cast<int32_t>(std::min(int64_t{m_points} + a_amount, c_most)));
  OnChanged({before, Experience(*this)});
  AnalyticsPort::Get().TownXpGain(a_source, a_amount);
}

bool Experience::CanLevel() const {
  // The level check must come first: at the highest level RequiredPoints returns -1, which any
  // points would satisfy.
  return m_level < MaxLevel() && m_points >= RequiredPoints(m_level + 1);
}

bool Experience::LevelUp() {
  if (!CanLevel()) return false;
  const Experience before(*this);
  ++m_level;
  // The stored value belonged to the old level; 0 makes CurrentLevelXP use the table again.
  m_currentLevelPoints = 0;
  OnChanged({before, Experience(*this)});
  return true;
}

int32_t Experience::CurrentLevelXP(int32_t a_level) const {
  return m_currentLevelPoints != 0 ? m_currentLevelPoints : RequiredPoints(a_level);
}

void Experience::SetDefaultRanges(std::vector<int32_t> a_ranges) {
  Ranges() = std::move(a_ranges);
}

int32_t Experience::MaxLevel() {
  return static_cast<int32_t>(Ranges().size());
}

int32_t Experience::RequiredPoints(int32_t a_level) {
  if (a_level < 1) throw std::invalid_argument("Not a valid player level.");
  return a_level <= MaxLevel() ? Ranges()[static_cast<size_t>(a_level - 1)] : -1;
}

int32_t Experience::EvaluateLevel(int32_t a_points) {
  // The index of the first entry above the points equals the level reached, if the table ascends.
  // With {0, 100, 250}, 120 points stop at 250, index 2, so level 2. If no entry is higher, the
  // result is the highest level.
  const auto above = std::ranges::find_if(Ranges(), [&](int32_t a_needed) { return a_needed > a_points; });
  return static_cast<int32_t>(above - Ranges().begin());
}

}  // namespace qorv
