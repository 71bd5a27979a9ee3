#include "engine/scene/Scenes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/routines/Operation.h"
#include "engine/routines/Routine.h"
#include "engine/types/Describe.h"
#include "support/TestClock.h"

namespace qorv {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> s_log;
std::vector<std::string> TakeLog() { return std::exchange(s_log, {}); }

// Notes every hook, and does what a test wants in one of them.
class Witness : public Component {
  QORV_TYPE(Witness, Component)
 public:
  using Hook = std::function<void(Witness&)>;
  std::map<std::string, Hook> on;
  int number = 42;

  void Note(const std::string& a_hook) {
    s_log.push_back(a_hook + " " + Name());
    if (auto found = on.find(a_hook); found != on.end()) found->second(*this);
  }
  void OnCreated() override { Note("created"); }
  void OnEnabled() override { Note("enabled"); }
  void OnStarted() override { Note("started"); }
  void OnFrame() override { Note("frame"); }
  void OnLateFrame() override { Note("late"); }
  void OnDisabled() override { Note("disabled"); }
  void OnDestroyed() override { Note("destroyed"); }
};
QORV_DESCRIBE(Witness) {}

struct SceneTest : testing::Test {
  TestClock clock;

  static Ref<SceneObject> Template(const std::string& a_name, const Ref<SceneObject>& a_parent = nullptr) {
    Ref<SceneObject> object = a_parent ? SceneObject::New(a_name, a_parent.Get()) : SceneObject::NewTemplate(a_name);
    object->Add<Witness>();
    return object;
  }
};

TEST_F(SceneTest, ShowingATreeCreatesAllThenEnablesAllParentsFirst) {
  Ref<SceneObject> parent = Template("parent");
  Ref<SceneObject> child = Template("child", parent);
  parent->SetActive(false);
  parent->Enter();
  EXPECT_THAT(TakeLog(), IsEmpty());

  parent->SetActive(true);
  EXPECT_THAT(TakeLog(), ElementsAre("created parent", "created child", "enabled parent", "enabled child"));
  FrameLoop::Step(0.1f);
  EXPECT_THAT(TakeLog(), ElementsAre("started parent", "started child", "frame parent", "frame child", "late parent",
                                     "late child"));
  parent->SetActive(false);
  EXPECT_THAT(TakeLog(), ElementsAre("disabled parent", "disabled child"));
  parent->SetActive(true);
  EXPECT_THAT(TakeLog(), ElementsAre("enabled parent", "enabled child"));
}

TEST_F(SceneTest, ADestroyedObjectIsWholeUntilTheSweep) {
  SceneObject* object = SceneObject::New("doomed");
  Ref<Witness> witness = object->Add<Witness>();
  Event<> event;
  event.Add(witness, &Witness::OnStarted);
  witness->on["frame"] = [&](Witness& a) {
    Destroy(&a.Owner());
    Destroy(&a.Owner());
    TakeLog();
    event.Raise();
    EXPECT_EQ(Scenes::Find("doomed"), object);
    EXPECT_TRUE(witness);
  };
  FrameLoop::Step(0.1f);
  EXPECT_THAT(TakeLog(), ElementsAre("started doomed", "late doomed", "disabled doomed", "destroyed doomed"));
  EXPECT_FALSE(witness);
  EXPECT_THROW(witness->number = 1, MissingObject);
  EXPECT_EQ(witness.Peek()->number, 42);
  EXPECT_EQ(witness.Peek()->Owner().Name(), "doomed");
  event.Raise();
  EXPECT_THAT(TakeLog(), IsEmpty());
}

}  // namespace qorv
