// Ordered lists of choices, each with a rule. The first choice whose rule holds is taken.
// WorldEventLifetimeControllerTemplate uses them to choose which live event to start, and on which world event.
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
  // Returns true if the rule is met. a_template: the controller that the selector belongs to.
  bool ShouldSelect(const QorvEventUpdateData& a_data, const WorldEventLifetimeControllerTemplate& a_template) const;
  static int32_t GetPvPRank(const PlayerData& a_player);  // the player must have PvP data

  EventSelectionRule m_rule = EventSelectionRule::None;  // None is always met
  DayOfWeek m_dayOfWeek = DayOfWeek::Sunday;
  int32_t m_minRank = 0;  // PvP bands, both ends included
  int32_t m_maxRank = 0;

 protected:
  virtual bool DayOfWeekMatches(const QorvEventUpdateData& a_data) const = 0;
  virtual bool IsWorldEventActive(const QorvEventUpdateData& a_data,
                                  const WorldEventLifetimeControllerTemplate& a_template) const = 0;
};

// A choice of a live event, given by its template id.
class QorvEventSelector : public EventSelector {
  QORV_TYPE(QorvEventSelector, EventSelector)
 public:
  int32_t m_data = 0;

 protected:
  bool DayOfWeekMatches(const QorvEventUpdateData& a_data) const override;
  bool IsWorldEventActive(const QorvEventUpdateData& a_data,
                          const WorldEventLifetimeControllerTemplate& a_template) const override;
};

// A choice of a world event, given by its name.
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
  // The template id of the chosen live event, or 0 if no rule holds.
  int32_t Select(const QorvEventUpdateData& a_data, const WorldEventLifetimeControllerTemplate& a_template) const;
  int32_t IndexOfTemplateID(int32_t a_templateID) const;  // the index of the first match, or -1

  std::vector<Ref<QorvEventSelector>> m_entries;
};

class WorldEventSelectionList {
  QORV_STRUCT(WorldEventSelectionList)
  // The name of the chosen world event, or an empty string if no rule holds.
  std::string Select(const QorvEventUpdateData& a_data, const WorldEventLifetimeControllerTemplate& a_template) const;

  std::vector<Ref<WorldEventSelector>> m_entries;
};

}  // namespace qorv
