// The experience of a town. Points grow by what the player does; the level rises only when the player asks for it.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/events/Event.h"

namespace qorv {

class QSJsonReader;

class Experience : public Object {
  QORV_TYPE(Experience, Object)
 public:
  // Copies with points and level only.
  struct ChangedEventArgs {
    const Experience& OldXP;
    const Experience& XP;
  };

  Experience() : Experience(1) {}
  explicit Experience(int32_t a_level);  // with the points that it needs
  Experience(const Experience& a_other);
  explicit Experience(QSJsonReader& a_reader);

  int32_t Level() const { return m_level; }
  int32_t Points() const { return m_points; }
  void SetPoints(int32_t a_points);  // tells nobody
  void AddTownXpPoints(int32_t a_amount, int32_t a_source);
  bool CanLevel() const;
  bool LevelUp();
  // Where the points of the level began.
  int32_t CurrentLevelXP(int32_t a_level) const;
  void OnChanged(const ChangedEventArgs& a_args) { Changed.Raise(*this, a_args); }

  // The points that each level needs are the same for all towns; the town data manager tells them.
  static void SetDefaultRanges(std::vector<int32_t> a_ranges);
  static int32_t MaxLevel();
  static int32_t RequiredPoints(int32_t a_level);  // -1 above the highest level; throws below 1
  static int32_t EvaluateLevel(int32_t a_points);

  Event<Experience&, const ChangedEventArgs&> Changed;

 private:
  int32_t m_points = 0;
  int32_t m_level = 1;
  int32_t m_currentLevelPoints = 0;  // 0: as the table says
};

}  // namespace qorv
