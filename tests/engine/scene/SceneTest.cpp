/*
 * Checks the life of objects and components in the scene: when their hooks run, how they are
 * found, and when they are destroyed and freed. Witness components write each hook into a shared
 * log, which TakeLog returns and empties, so a test acts, takes the log and compares the exact
 * order. FrameLoop::Step drives the rest: a pending scene change comes first, then the started,
 * frame and late hooks, and at the end the sweep that carries out what Destroy has requested.
 * DestroyNow does not wait for that sweep.
 */
#include "engine/scene/Scenes.h"

#include "engine/routines/Operation.h"
#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/types/Describe.h"
#include "tests/engine/scene/Witness.h"

namespace qorv {

using testing::ElementsAre;
using testing::IsEmpty;

QORV_DESCRIBE(Witness) {
  QORV_FIELDS(partner);
}

// Seals two hooks and forwards them to functions with other names. A class derived from it can
// then use the names of the hooks for its own members, which would otherwise clash with the
// overrides.
struct SummaryHooks : Component {
  void OnDestroyed() final { WhenDestroyed(); }
  void OnChildrenChanged() final { WhenChildrenChanged(); }
  virtual void WhenDestroyed() = 0;
  virtual void WhenChildrenChanged() = 0;
};
class Summary final : public SummaryHooks {
  QORV_TYPE(Summary, Component)
 public:
  Event<> OnDestroyed;
  Event<int> OnChildrenChanged;
  void WhenDestroyed() override { OnDestroyed.Raise(); }
  void WhenChildrenChanged() override { OnChildrenChanged.Raise(Owner().ChildCount()); }
};
QORV_DESCRIBE(Summary) {}

TEST_F(SceneTest, CreatesAllBeforeEnablingParentsFirst) {
  Witness& parent = Template("parent");
  Template("child", &parent.Owner());
  // An inactive tree enters the scene without any hook; even the created hooks wait until it
  // becomes active for the first time.
  parent.Owner().SetActive(false);
  parent.Owner().Enter();
  EXPECT_THAT(TakeLog(), IsEmpty());

  parent.Owner().SetActive(true);
  EXPECT_THAT(TakeLog(), ElementsAre("created parent", "created child", "enabled parent", "enabled child"));
  FrameLoop::Step(0.1f);
  EXPECT_THAT(TakeLog(), ElementsAre("started parent", "started child", "frame parent", "frame child", "late parent",
                                     "late child"));
  // Later switches run only the enabled and disabled hooks, because created and started happen
  // once per component.
  parent.Owner().SetActive(false);
  EXPECT_THAT(TakeLog(), ElementsAre("disabled parent", "disabled child"));
  parent.Owner().SetActive(true);
  EXPECT_THAT(TakeLog(), ElementsAre("enabled parent", "enabled child"));
  // Setting the state that the object already has must not run any hook.
  parent.Owner().SetActive(true);
  EXPECT_THAT(TakeLog(), IsEmpty());
}

// Whatever a hook changes in the tree, other hooks run only if they are still due.
TEST_F(SceneTest, SkipsHooksThatAreNoLongerDue) {
  // The parent performs `act` inside the named hook while its tree enters the scene, and `log` is
  // everything that the entry may write.
  struct Case {
    const char* hook;
    Witness::Hook act;
    std::vector<std::string> log;
  };
  const Case cases[] = {
      {"created", [](Witness& a) { a.Owner().Child(0)->SetActive(false); }, {"created parent", "enabled parent"}},
      {"created", [](Witness& a) { a.Owner().SetActive(false); }, {"created parent"}},
      {"enabled",
       [](Witness& a) { a.Owner().Child(0)->SetActive(false); },
       {"created parent", "created child", "enabled parent"}},
      {"created",
       [](Witness& a) { DestroyNow(a.Owner().Child(0)); },
       {"created parent", "children parent", "enabled parent"}},
      {"created",
       [](Witness& a) {
         // Switching off and on within one hook must leave the remaining hooks due exactly once,
         // neither lost nor repeated.
         a.Owner().SetActive(false);
         a.Owner().SetActive(true);
       },
       {"created parent", "created child", "enabled parent", "enabled child"}},
      {"enabled",
       [](Witness& a) { a.Owner().Child(0)->Get<Witness>()->SetEnabled(false); },
       {"created parent", "created child", "enabled parent"}},
      {"enabled",
       [](Witness& a) { DestroyNow(&a.Owner()); },
       {"created parent", "created child", "enabled parent", "disabled parent", "destroyed parent", "destroyed child"}},
  };
  for (const Case& test : cases) {
    Witness& parent = Template("parent");
    Template("child", &parent.Owner());
    parent.on[test.hook] = test.act;
    parent.Owner().Enter();
    EXPECT_EQ(TakeLog(), test.log);
    DestroyNow(&parent.Owner());
    // Drops the lines written by the cleanup, so that the next case starts with an empty log.
    TakeLog();
  }
}

TEST_F(SceneTest, KeepsTemplatesOutOfScene) {
  Witness& row = Template("row");
  // The reference holds the icon while it is detached from the row and has no parent.
  Ref<SceneObject> icon = &Template("icon", &row.Owner()).Owner();
  icon->SetParent(nullptr, Keep::Local);
  EXPECT_EQ(row.Owner().ChildCount(), 0);
  icon->SetParent(&row.Owner(), Keep::World);
  EXPECT_EQ(icon->Parent(), &row.Owner());
  EXPECT_EQ(Scenes::Find("icon"), nullptr);
  // A template without a parent is still not a root of the scene, and it cannot be found by name.
  EXPECT_THAT(Scenes::Roots(), IsEmpty());

  SceneObject* list = SceneObject::New("list");
  EXPECT_THAT(TakeLog(), IsEmpty());
  list->SetParent(icon.Get(), Keep::Local);  // ignored: a live object cannot become part of a template
  EXPECT_EQ(list->Parent(), nullptr);
  // Moving a template below a live object makes it enter the scene, so its hooks run now, the
  // parent before its child.
  row.Owner().SetParent(list, Keep::Local);
  EXPECT_THAT(TakeLog(), ElementsAre("created row", "created icon", "enabled row", "enabled icon"));
  EXPECT_EQ(Scenes::Find("list/row/icon"), icon.Get());
}

// A component cannot exist without its object, so it is destroyed together with the template.
TEST_F(SceneTest, ComponentsOfFreedTemplateReadAsNull) {
  Ref<SceneObject> tree = SceneObject::NewTemplate("tree");
  Ref<SceneObject> child = SceneObject::New("child", tree.Get());
  Ref<Witness> witness = tree->Add<Witness>();
  // This was the last reference to the tree. The witness is destroyed with it, while the child
  // lives on without a parent because `child` still holds it.
  tree = nullptr;
  EXPECT_FALSE(witness);
  EXPECT_EQ(witness.Peek()->Owner().Parent(), nullptr);
  ASSERT_TRUE(child);
  EXPECT_EQ(child->Parent(), nullptr);
}

TEST_F(SceneTest, KeepsDestroyedObjectIntactUntilSweep) {
  Ref<Witness> witness = &Live("doomed");
  Ref<SceneObject> object = &witness->Owner();
  Event<> event;
  event.Add(witness, &Witness::OnStarted);
  // Between Destroy and the sweep the object works as before: it still receives events and can be
  // found by name. The second call must not lead to a second destruction.
  witness->on["frame"] = [&](Witness& a) {
    Destroy(&a.Owner());
    Destroy(&a.Owner());
    TakeLog();
    event.Raise();
    EXPECT_EQ(Scenes::Find("doomed"), object.Get());
  };
  FrameLoop::Step(0.1f);
  // The log was emptied inside the frame hook, so "started doomed" comes from the event, which
  // calls OnStarted as an ordinary listener.
  EXPECT_THAT(TakeLog(), ElementsAre("started doomed", "late doomed", "disabled doomed", "destroyed doomed"));
  EXPECT_FALSE(witness);
  EXPECT_TRUE(object == nullptr);
  // Access through the reference throws once the object is destroyed, but Peek skips that check
  // and still reaches the memory that the reference holds.
  EXPECT_THROW(witness->number = 1, MissingObject);
  EXPECT_EQ(witness.Peek()->number, 42);
  EXPECT_EQ(witness.Peek()->ToText(), "doomed.Witness[" + std::to_string(witness.Peek()->Id()) + "]");
  event.Raise();
  // Raising the event also removes the listener whose object is gone.
  EXPECT_FALSE(event.Has());
  EXPECT_THAT(TakeLog(), IsEmpty());
}

TEST_F(SceneTest, KeepsChildMovedAwayInOnDestroyed) {
  Witness& town = Live("town");
  Witness& screen = Live("screen");
  Ref<Witness> slot = &Live("slot", &screen.Owner());
  // The slot leaves the screen while the screen is being destroyed, so the destruction must look
  // at the children that remain after this hook and not at an earlier list.
  screen.on["destroyed"] = [&](Witness&) { slot->Owner().SetParent(&town.Owner(), Keep::Local); };
  Destroy(&screen.Owner());
  TakeLog();
  FrameLoop::Step(0.1f);
  // Only these lines matter here; the step also writes others, and their order is not compared.
  EXPECT_THAT(TakeLog(),
              testing::IsSupersetOf({"disabled screen", "disabled slot", "destroyed screen", "enabled slot"}));
  ASSERT_TRUE(slot);
  EXPECT_TRUE(slot->Running());
  EXPECT_EQ(slot->Owner().Parent(), &town.Owner());
  auto routine = []() -> Routine { co_await NextFrame(); };
  // The slot was disabled together with the screen, so this checks that it can run routines again.
  EXPECT_TRUE(slot->Start(routine()));
}

// Some windows destroy themselves in OnCreated, while the code that has created them continues to use them.
TEST_F(SceneTest, AllowsSetupAfterDestroyInOnCreated) {
  Witness& window = Template("window");
  window.on["created"] = [](Witness& a) { Destroy(&a.Owner()); };
  Ref<SceneObject> object = &window.Owner();
  object->Enter();
  // The object is only marked for destruction, so it can still get a parent and new values until
  // the sweep at the end of the step.
  object->SetParent(&Live("canvas").Owner(), Keep::Local);
  window.number = 7;
  EXPECT_TRUE(object);
  FrameLoop::Step(0.1f);
  EXPECT_FALSE(object);
}

TEST_F(SceneTest, DestroysSingleComponent) {
  Witness& stays = Live("object");
  Ref<Witness> goes = stays.Owner().Add<Witness>();
  TakeLog();
  Destroy(goes);
  FrameLoop::Step(0.1f);
  EXPECT_FALSE(goes);
  EXPECT_EQ(stays.Owner().GetAllInChildren<Witness>(), std::vector{&stays});
  // Both components write the same object name, so one line proves that only one of them was
  // destroyed.
  EXPECT_EQ(std::ranges::count(Witness::s_log, "destroyed object"), 1);
}

TEST_F(SceneTest, DisablesBeforeDestroyingInsideHooks) {
  Witness& list = Live("list");
  SceneObject* row = &Live("row", &list.Owner()).Owner();
  // The row is destroyed while the list is still passing the change down to its children. It must
  // get its disabled hook before the destroyed hook, and neither of them twice.
  list.on["disabled"] = [&](Witness&) { DestroyNow(row); };
  TakeLog();
  list.Owner().SetActive(false);
  EXPECT_THAT(TakeLog(), ElementsAre("disabled list", "disabled row", "destroyed row"));

  Witness& stubborn = Live("stubborn");
  // Enabling itself again in this hook must not stop the destruction or cause another enabled
  // hook.
  stubborn.on["disabled"] = [](Witness& a) { a.SetEnabled(true); };
  TakeLog();
  DestroyNow(&stubborn);
  EXPECT_THAT(TakeLog(), ElementsAre("disabled stubborn", "destroyed stubborn"));
}

TEST_F(SceneTest, DelaysDestroyByGameTime) {
  Ref<SceneObject> late = SceneObject::New("late");
  Ref<SceneObject> early = SceneObject::New("early");
  Destroy(late.Get(), 2);
  Destroy(early.Get(), 1);
  // With a time scale of 0 the 20 frames do not count towards the delay. Afterwards 8 frames are
  // enough for the delay of 1, but it takes the next 8 to reach the delay of 2.
  Clock::SetScale(0);
  clock.Frames(20);
  EXPECT_TRUE(early);
  Clock::SetScale(1);
  clock.Frames(8);
  EXPECT_FALSE(early);
  EXPECT_TRUE(late);
  clock.Frames(8);
  EXPECT_FALSE(late);
}

// The leak check of the test build detects objects that are not freed.
TEST_F(SceneTest, FreesDestroyedObjectsWithReferenceCycles) {
  Witness& first = Live("first");
  Witness& second = Live("second");
  first.partner = &second;
  second.partner = &first;
  // A Ref already reads as null when its object is destroyed, so it cannot show whether the memory
  // was freed. The weak cell can, without holding the object itself.
  WeakCell memory(&first);
  Destroy(&first.Owner());
  FrameLoop::Step(0.1f);
  Destroy(&second.Owner());
  FrameLoop::Step(0.1f);
  EXPECT_EQ(memory.Lock(), nullptr);
}

TEST_F(SceneTest, CallsOnFrameOfNewObjectsNextFrame) {
  // This phase runs after the started hooks and before the frame hooks. An object created here has
  // therefore missed its start in this step, as has one created in a frame hook.
  FrameLoop::Register(FrameLoop::Phase::Pointers, [] {
    if (Clock::Frame() == 1) Live("clicked");
  });
  Live("maker").on["frame"] = [](Witness&) {
    if (Clock::Frame() == 1) Live("made");
  };
  TakeLog();
  FrameLoop::Step(0.1f);
  // The new objects start after the frame hooks have run, so they already get their late hook in
  // this step but their first frame hook in the next one.
  EXPECT_THAT(TakeLog(), ElementsAre("started maker", "created clicked", "enabled clicked", "frame maker",
                                     "created made", "enabled made", "started clicked", "started made", "late maker",
                                     "late clicked", "late made"));
  FrameLoop::Step(0.1f);
  EXPECT_THAT(TakeLog(),
              ElementsAre("frame maker", "frame clicked", "frame made", "late maker", "late clicked", "late made"));
}

TEST_F(SceneTest, AllowsRemovalDuringOnFrame) {
  Witness& first = Live("first");
  Ref<Witness> second = &Live("second");
  Live("third");
  // Changes the set of components while their frame hooks are being called: one is removed, and
  // the caller itself leaves and joins again.
  first.on["frame"] = [&](Witness& a) {
    DestroyNow(second ? &second->Owner() : nullptr);
    a.SetEnabled(false);
    a.SetEnabled(true);
  };
  FrameLoop::Step(0.1f);
  TakeLog();
  FrameLoop::Step(0.1f);
  // Enabling again in the previous step has put "first" behind "third". It joins again in this
  // step too, but must not get a second frame hook for that.
  EXPECT_THAT(TakeLog(),
              ElementsAre("frame third", "frame first", "disabled first", "enabled first", "late third", "late first"));
}

TEST_F(SceneTest, KeepsFieldsOfPooledObjects) {
  SceneObject* pool = SceneObject::New("pool");
  pool->SetActive(false);
  Witness& copy = Live("copy");
  copy.number = 5;
  TakeLog();
  // An inactive parent disables the copy without destroying it, so leaving the pool runs only the
  // enabled hook and the fields keep their values.
  copy.Owner().SetParent(pool, Keep::Local);
  copy.Owner().SetParent(nullptr, Keep::Local);
  EXPECT_THAT(TakeLog(), ElementsAre("disabled copy", "enabled copy"));
  EXPECT_EQ(copy.number, 5);
}

TEST_F(SceneTest, FindsByNamePathTagAndType) {
  SceneObject* hidden = SceneObject::New("Button");
  hidden->SetActive(false);
  SceneObject* panel = SceneObject::New("Panel");
  SceneObject* button = SceneObject::New("Button", panel);
  SceneObject* younger = SceneObject::New("Button");
  // Inactive objects are skipped, so the older hidden button is not found here. Among the active
  // ones the oldest wins, whether or not it has a parent.
  EXPECT_EQ(Scenes::Find("Button"), button);
  EXPECT_EQ(Scenes::Find("Panel/Button"), button);
  // Each part of a path must match a whole name; the beginning of a name is not enough.
  EXPECT_EQ(Scenes::Find("Pan/Button"), nullptr);
  button->SetName("Other");
  EXPECT_EQ(Scenes::Find("Button"), younger);
  EXPECT_EQ(Scenes::Find("Panel/Other"), button);
  hidden->SetActive(true);
  EXPECT_EQ(Scenes::Find("Button"), hidden);
  // Adds many names that start alike, such as "n7", "n70" and "n700", which the search must keep
  // apart.
  for (int i = 0; i < 1000; ++i) SceneObject::New("n" + std::to_string(i));
  EXPECT_EQ(Scenes::Find("n7")->Name(), "n7");

  EXPECT_EQ(Scenes::FindTag("Camera"), nullptr);
  younger->SetTag("Camera");
  EXPECT_EQ(Scenes::FindTag("Camera"), younger);

  Witness* inner = button->Add<Witness>();
  Witness* outer = panel->Add<Witness>();
  // The search below an object follows the tree, so the panel comes first although its component
  // is younger.
  EXPECT_EQ(panel->GetAllInChildren<Witness>(), (std::vector{outer, inner}));
  EXPECT_EQ(Scenes::All<Witness>(), (std::vector{inner, outer}));  // oldest first
  // The search through the parents begins with the object itself.
  EXPECT_EQ(button->GetInParents<Component>(), inner);
  button->SetActive(false);
  EXPECT_EQ(panel->GetAllInChildren<Witness>(), (std::vector{outer}));
  EXPECT_EQ(panel->GetAllInChildren<Witness>(true), (std::vector{outer, inner}));
  EXPECT_THROW(panel->Child(1), IndexOutOfRange);
}

TEST_F(SceneTest, ReordersChildrenAndNotifiesParent) {
  Witness& list = Live("list");
  SceneObject* children[] = {SceneObject::New("a", &list.Owner()), SceneObject::New("b", &list.Owner()),
                             SceneObject::New("c", &list.Owner())};
  auto order = [&] {
    std::string names;
    for (int i = 0; i < list.Owner().ChildCount(); ++i) names += list.Owner().Child(i)->Name();
    return names;
  };
  TakeLog();
  children[0]->MoveLast();
  EXPECT_EQ(order(), "bca");
  children[2]->MoveFirst();
  EXPECT_EQ(order(), "cba");
  // Taking "c" out of "cba" leaves "ba", and inserting it at index 1 gives "bca".
  children[2]->SetOrder(1);
  EXPECT_EQ(order(), "bca");
  EXPECT_EQ(children[0]->Order(), 2);
  // An index beyond the end means the last place. The object is already there, so nothing changes
  // and the list is not told: four calls after TakeLog give three lines.
  children[0]->SetOrder(99);
  EXPECT_THAT(TakeLog(), ElementsAre("children list", "children list", "children list"));

  list.Owner().SetParent(children[0], Keep::Local);  // ignored: an object cannot be moved below itself
  EXPECT_EQ(list.Owner().Parent(), nullptr);
}

TEST_F(SceneTest, ReplacesSceneExceptKeptObjects) {
  Scenes::SetSource([](const std::string& a_name) -> std::optional<Scenes::Trees> {
    if (a_name != "A" && a_name != "B") return std::nullopt;
    return Scenes::Trees{&Template(a_name + "1").Owner(), &Template(a_name + "2").Owner()};
  });
  Scenes::Loaded.Add(nullptr, [](const std::string& a_name) { Witness::s_log.push_back("loaded " + a_name); });
  Scenes::Load("A");
  FrameLoop::Step(0.1f);
  Witness& kept = Live("kept");
  const uint32_t id = kept.Owner().Id();
  kept.Owner().KeepAcrossScenes();
  Ref<Operation> loading = Scenes::Load("B");
  // Load only requests the change; the old scene stays active until the next step.
  EXPECT_EQ(Scenes::ActiveName(), "A");
  TakeLog();
  FrameLoop::Step(0.1f);
  std::vector<std::string> log = TakeLog();
  // Keeps the ten lines of the change itself and cuts off the later hooks of the same step. The
  // old trees are gone before the new ones are created, and Loaded is raised before anything
  // starts.
  log.resize(10);
  EXPECT_THAT(log, ElementsAre("disabled A1", "destroyed A1", "disabled A2", "destroyed A2", "created B1", "created B2",
                               "enabled B1", "enabled B2", "loaded B", "started kept"));
  EXPECT_TRUE(loading->Done());
  EXPECT_EQ(Scenes::ActiveName(), "B");
  EXPECT_EQ(Scenes::Find("kept")->Id(), id);

  // The source knows no scene "C", so the load must fail without touching the current scene.
  Scenes::Load("C");
  FrameLoop::Step(0.1f);
  EXPECT_EQ(Scenes::LoadedNames(), std::vector<std::string>{"B"});
  EXPECT_NE(Scenes::Find("B1"), nullptr);
}

TEST_F(SceneTest, DestroysObjectsCreatedDuringSceneChange) {
  Scenes::SetSource([](const std::string&) { return Scenes::Trees(); });
  // Builds a chain: destroying the unit creates the marker, and destroying the marker creates the
  // dust. The scene change must repeat its cleanup until both are gone, but spare the object that
  // is marked as kept.
  const Witness::Hook leaveMarker = [](Witness&) {
    Live("marker").on["destroyed"] = [](Witness&) { SceneObject::New("dust"); };
    Live("kept").Owner().KeepAcrossScenes();
  };
  Live("unit").on["destroyed"] = leaveMarker;
  // Creates its successor each time it is destroyed, so a cleanup that repeats until nothing is
  // left would never end. The change has to give up at some point, which is why a hydra is still
  // found below.
  const std::function<void(Witness&)> respawn = [&](Witness& a) { Live(a.Name()).on["destroyed"] = respawn; };
  Live("hydra").on["destroyed"] = respawn;
  Scenes::Load("next");
  clock.Frames(1);
  EXPECT_EQ(Scenes::Find("marker"), nullptr);
  EXPECT_EQ(Scenes::Find("dust"), nullptr);
  EXPECT_NE(Scenes::Find("kept"), nullptr);
  // The hook refers to the local variable `respawn`, so it must be gone before a later destruction
  // could call it after the end of this test.
  Scenes::Find("hydra")->Get<Witness>()->on.clear();
}

TEST_F(SceneTest, AllowsEventsNamedLikeHooks) {
  SceneObject* object = SceneObject::New("summary");
  auto* summary = object->Add<Summary>();
  std::vector<int> told;
  summary->OnChildrenChanged.Add(nullptr, [&](int a_count) { told.push_back(a_count); });
  summary->OnDestroyed.Add(nullptr, [&] { told.push_back(-1); });
  SceneObject::New("row", object);
  DestroyNow(object);
  // The 1 is the number of children after the row was added. Destroying the object reports only
  // -1, with no further change of its children.
  EXPECT_THAT(told, ElementsAre(1, -1));
}

TEST_F(SceneTest, CountsExistingObjects) {
  auto count = [] {
    for (const Scenes::Count& entry : Scenes::CountObjects()) {
      if (entry.type == &Witness::StaticType()) return std::pair(entry.number, entry.bytes);
    }
    return std::pair<size_t, size_t>();
  };
  Ref<Witness> one = &Live("one");
  Live("two");
  EXPECT_EQ(count(), std::pair(size_t{2}, 2 * sizeof(Witness)));
  DestroyNow(&one->Owner());
  // `one` still refers to the destroyed component, but only objects that are not destroyed are
  // counted.
  EXPECT_EQ(count().first, 1u);
}

}  // namespace qorv
