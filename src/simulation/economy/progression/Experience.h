// The experience of a town. The player's activities add points. The level only increases when LevelUp is called.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/events/Event.h"

namespace qorv {

class QSJsonReader;

class Experience : public Object {
  QORV_TYPE(Experience, Object)
 public:
  // The copies only contain the points and the level.
  struct ChangedEventArgs {
    const Experience& OldXP;
    const Experience& XP;
  };

  Experience() : Experience(1) {}
  explicit Experience(int32_t a_level);  // with the points required for the level
  Experience(const Experience& a_other);
  explicit Experience(QSJsonReader& a_reader);

  int32_t Level() const { return m_level; }
  int32_t Points() const { return m_points; }
  void SetPoints(int32_t a_points);  // raises no event
  void AddTownXpPoints(int32_t a_amount, int32_t a_source);
  bool CanLevel() const;
  bool LevelUp();
  // Returns the points at which the level started.
  int32_t CurrentLevelXP(int32_t a_level) const;
  void OnChanged(const ChangedEventArgs& a_args) { Changed.Raise(*this, a_args); }

  // The required points are the same for all towns. TownDataManager sets them.
  static void SetDefaultRanges(std::vector<int32_t> a_ranges);
  static int32_t MaxLevel();
  static int32_t RequiredPoints(int32_t a_level);  // -1 above the highest level; throws below 1
  static int32_t EvaluateLevel(int32_t a_points);

  Event<Experience&, const ChangedEventArgs&> Changed;

 private:
  int32_t m_points = 0;
  int32_t m_level = 1;
  int32_t m_currentLevelPoints = 0;  // 0: use the table
};

}  // namespace qorv
