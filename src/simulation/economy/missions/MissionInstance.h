// A live mission of the player: a counter that grows towards a goal. What it counts is written in its template, as
// results of the rule engine that run for every mission event.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class GameEventParticipant;
class MissionTemplate;
class QSJsonReader;

// Whatever makes progress: missions and reward bars.
class IProgressContainer {
  QORV_INTERFACE(IProgressContainer)
  virtual ~IProgressContainer() = default;
  virtual int32_t Progress() const = 0;
  virtual void SetProgress(int32_t a_progress) = 0;
};

class MissionInstance : public Object, public IProgressContainer {
  QORV_TYPE(MissionInstance, Object)
 public:
  enum class MissionFlags : int32_t { None = 0, Completed = 1, Collected = 2 };

  MissionInstance() = default;
  explicit MissionInstance(int32_t a_templateID) : m_missionTemplateID(a_templateID) {}

  int32_t TemplateID() const { return m_missionTemplateID; }
  int32_t Progress() const override { return m_progress; }
  void SetProgress(int32_t a_progress) override { m_progress = a_progress; }

 protected:
  int32_t m_missionTemplateID = 0;
  int32_t m_progress = 0;
  MissionFlags m_flags = MissionFlags::None;
};
QORV_ENUM(MissionInstance::MissionFlags)

}  // namespace qorv
