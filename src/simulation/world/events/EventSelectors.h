// Ordered lists of choices, each with a rule: the first choice whose rule holds is taken. Controllers of world events
// choose by them which live event to start, and on which world event.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/time/DateTime.h"
#include "foundation/types/TypeOf.h"

namespace qorv {

class PlayerData;
class QorvEventUpdateData;
class WorldEventLifetimeControllerTemplate;

QORV_ENUM(DayOfWeek)

enum class EventSelectionRule : int32_t { None, PvPRankRange, DayOfWeek, IsWorldEventActive };
QORV_ENUM(EventSelectionRule)

class EventSelector : public Object {
  QORV_TYPE(EventSelector, Object)
 public:
  // For that controller.
  bool ShouldSelect(const QorvEventUpdateData& a_data, const WorldEventLifetimeControllerTemplate& a_template) const;
  static int32_t GetPvPRank(const PlayerData& a_player);  // who has a standing

  EventSelectionRule m_rule = EventSelectionRule::None;  // holds always
  DayOfWeek m_dayOfWeek = DayOfWeek::Sunday;
  int32_t m_minRank = 0;  // bands, both included
  int32_t m_maxRank = 0;

 protected:
  virtual bool DayOfWeekMatches(const QorvEventUpdateData& a_data) const = 0;
  virtual bool IsWorldEventActive(const QorvEventUpdateData& a_data,
                                  const WorldEventLifetimeControllerTemplate& a_template) const = 0;
};

// Chooses a live event by its template's id.
class QorvEventSelector : public EventSelector {
  QORV_TYPE(QorvEventSelector, EventSelector)
 public:
  int32_t m_data = 0;

 protected:
  bool DayOfWeekMatches(const QorvEventUpdateData& a_data) const override;
  bool IsWorldEventActive(const QorvEventUpdateData& a_data,
                          const WorldEventLifetimeControllerTemplate& a_template) const override;
};

// Chooses a world event by its name.
class WorldEventSelector : public EventSelector {
  QORV_TYPE(WorldEventSelector, EventSelector)
 public:
  std::string m_data;

 protected:
  bool DayOfWeekMatches(const QorvEventUpdateData& a_data) const override;
  bool IsWorldEventActive(const QorvEventUpdateData& a_data,
                          const WorldEventLifetimeControllerTemplate& a_template) const override;
};

class QorvEventSelectionList {
  QORV_STRUCT(QorvEventSelectionList)
  // 0 when no rule holds.
  int32_t Select(const QorvEventUpdateData& a_data, const WorldEventLifetimeControllerTemplate& a_template) const;
  int32_t IndexOfTemplateID(int32_t a_templateID) const;  // of the first one; -1: none

  std::vector<Ref<QorvEventSelector>> m_entries;
};

class WorldEventSelectionList {
  QORV_STRUCT(WorldEventSelectionList)
  // Empty when no rule holds.
  std::string Select(const QorvEventUpdateData& a_data, const WorldEventLifetimeControllerTemplate& a_template) const;

  std::vector<Ref<WorldEventSelector>> m_entries;
};

}  // namespace qorv
