#include "tests/cinematics/TestTimelines.h"

#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"
#include "tests/tutorial/Authored.h"

namespace qorv {

QORV_DESCRIBE(NotedAction) {
  QORV_FIELDS(m_name, m_seconds, m_blocks, m_work);
}

std::string NotedAction::s_calls;
TestClock* NotedAction::s_clock = nullptr;

KeyFrameAction::ActionStatus NotedAction::Run(ActionTimelineExecutionContext&) {
  if (m_end < 0) {
    if (!m_name.empty()) s_calls += m_name + " ";
    m_end = Clock::Game() + m_seconds;
  }
  if (m_work > 0) s_clock->Pass(m_work);
  return m_end <= Clock::Game() ? COMPLETE : INCOMPLETE;
}

TestTimelines::TestTimelines() {
  NotedAction::s_clock = &clock;
  AssetFactory::Get().VerifyLoaded();
  behavior = NewBehavior();
}
ActionTimelineBehavior* TestTimelines::NewBehavior() {
  return SceneObject::New("Timelines")->Add<ActionTimelineBehavior>();
}
void TestTimelines::AddSet(int32_t a_id, const std::string& a_timelines) {
  AddToContent(a_id, Authored<ActionTimelineSet>(R"({"m_actionList": )" + a_timelines + "}"));
}
void TestTimelines::Start(const char* a_name) const {
  behavior->StartAction({.m_actionName = a_name}, [name = std::string(a_name)](auto*, bool a_wasStopped) {
    NotedAction::s_calls += (a_wasStopped ? "none:" : "end:") + name + " ";
  });
}

}  // namespace qorv
