/*
 * Drives singletons through creation, checking, shutdown and destruction, for plain objects as
 * well as scene components. The small classes at the top each provoke one situation, such as
 * re-entry, deferred deletion or a missing base call, and the tests reach them through the static
 * accessors. The fixture supplies the two lists of class names that steer which derived class is
 * made, and turns a thrown exception into text that can be compared. The instance is held in
 * static state, so the order of calls inside a test matters.
 */
#include "platform/instances/Singleton.h"

#include <gtest/gtest.h>

#include <thread>

#include "driver/TestClock.h"
#include "engine/content/Asset.h"
#include "engine/content/Content.h"
#include "engine/scene/Scenes.h"

namespace qorv {

class Wheel : public Singleton<Wheel> {
  QORV_TYPE(Wheel, Singleton<Wheel>)
 public:
  // Counts calls instead of setting a flag, so that a hook run by both threads would show as 2.
  void OnCreateInstance() override { ++created; }
  int created = 0;
};
QORV_DESCRIBE(Wheel) {}

// Calls Instance() while it is being created.
class Snake : public Singleton<Snake> {
  QORV_TYPE(Snake, Singleton<Snake>)
 public:
  void OnCreateInstance() override { Instance(); }
};
QORV_DESCRIBE(Snake) {}

class Desk : public MonoSingleton<Desk> {
  QORV_TYPE(Desk, MonoSingleton<Desk>)
 public:
  bool DestroyGameObjectOnQuit() const override { return true; }
};
// The desks form branches of different depth: OldOakDesk is two levels below Desk, PineDesk one.
// This lets a test tell the deepest class from just any derived one.
class OakDesk : public Desk {
  QORV_TYPE(OakDesk, Desk)
};
class OldOakDesk : public OakDesk {
  QORV_TYPE(OldOakDesk, OakDesk)
};
class PineDesk : public Desk {
  QORV_TYPE(PineDesk, Desk)
};
QORV_DESCRIBE(Desk) {}
QORV_DESCRIBE(OakDesk) {}
QORV_DESCRIBE(OldOakDesk) {}
QORV_DESCRIBE(PineDesk) {}

// Does not call OnDestroyed of its base class.
class Lamp : public MonoSingleton<Lamp> {
  QORV_TYPE(Lamp, MonoSingleton<Lamp>)
 public:
  bool DestroyGameObjectOnQuit() const override { return true; }
  // Because the base class is not told about the destruction, HasInstance() has to notice by
  // itself that the object is gone.
  void OnDestroyed() override {}
};
QORV_DESCRIBE(Lamp) {}

// Calls DestroyInstance in one of its own methods.
class Fuse : public Singleton<Fuse> {
  QORV_TYPE(Fuse, Singleton<Fuse>)
 public:
  ~Fuse() override { ++ended; }
  void Blow() {
    DestroyInstance(this);
    // Writes to the object after asking for its destruction. This is valid only while deletion
    // waits for the end of the frame; an immediate delete would make it a write to freed memory.
    isBlown = true;
  }
  bool isBlown = false;
  // Static, because it has to outlive the instances whose destructors it counts.
  static inline int ended = 0;
};
QORV_DESCRIBE(Fuse) {}

// A singleton that does not derive from Singleton or MonoSingleton, and has its own factory function.
class Plant : public Object, public ISingletonOnCreateInstance {
  QORV_TYPE(Plant, Object)
 public:
  void OnCreateInstance() override { isWatered = true; }
  static Ref<Plant> CreateSingleton() {
    Ref<Plant> plant = New<Plant>();
    // Marks the object as made by this function, which a plain New<Plant>() would not do.
    plant->isPotted = true;
    return plant;
  }
  bool isWatered = false;
  bool isPotted = false;
};
QORV_DESCRIBE(Plant) {
  type.Implements<ISingletonOnCreateInstance>();
  type.Method("CreateSingleton", &Plant::CreateSingleton);
}

struct SingletonTest : testing::Test {
  TestClock clock;
  // Call this before the Instance() call whose choice of class the lists should steer.
  static void List(std::string a_base, std::string a_derived) {
    Content::Add("ReflectionFiles/BaseSingletons", 0, New<TextResource>(a_base));
    Content::Add("ReflectionFiles/DerivedSingletons", 0, New<TextResource>(a_derived));
  }
  template <class F>
  static std::string ErrorOf(F a_call) {
    // Returns an empty string if nothing is thrown, so comparing with a message also proves that
    // the call threw.
    try {
      a_call();
    } catch (const std::exception& error) {
      return error.what();
    }
    return "";
  }
};

TEST_F(SingletonTest, CreatesSingleInstanceFromSeveralThreads) {
  // Looks up the derived class on this thread before the second one starts. The lookup must not
  // create the instance, as the next line checks.
  SingletonDerivationHelper::FindDerivedType(Wheel::StaticType());
  EXPECT_FALSE(Wheel::HasInstance());
  Wheel* elsewhere = nullptr;
  std::thread other([&] { elsewhere = Wheel::Instance(); });
  Wheel* here = Wheel::Instance();
  // The other thread writes to elsewhere without a lock, so the variable may be read only after
  // join().
  other.join();
  EXPECT_EQ(here, elsewhere);
  EXPECT_EQ(here->created, 1);
  EXPECT_EQ(ErrorOf([] { New<Wheel>(); }), "Singleton -- Attempting to create multiple instances of Wheel");

  Wheel::OnApplicationQuit();
  EXPECT_EQ(Wheel::Instance(), here);
  // Quitting alone keeps the existing instance reachable. Once it is destroyed after quitting,
  // Instance() returns null instead of making another.
  Wheel::DestroyInstance(here);
  EXPECT_EQ(Wheel::Instance(), nullptr);
}

TEST_F(SingletonTest, DeletesInstanceAtEndOfFrame) {
  Fuse* first = Fuse::Instance();
  first->Blow();
  EXPECT_TRUE(first->isBlown);
  EXPECT_FALSE(Fuse::HasInstance());
  // The first object still occupies its memory in this frame, so the replacement must have a
  // different address.
  Fuse* second = Fuse::Instance();
  EXPECT_NE(second, first);
  clock.Frames(1);
  EXPECT_EQ(Fuse::ended, 1);
  second->Blow();
  // Finishing the loop also carries out pending deletions, without another frame: the count goes
  // from 1 to 2.
  FrameLoop::Finish();
  EXPECT_EQ(Fuse::ended, 2);
}

TEST_F(SingletonTest, ThrowsOnRecursiveCreation) {
  EXPECT_EQ(ErrorOf([] { Snake::Instance(); }),
            "Singleton -- Making an Instance call of Type<Snake> while Initializing the singleton GameObject.");
  // The failure is remembered. Later, Instance() returns null without trying again, while Get()
  // throws because it has no null to return.
  EXPECT_TRUE(Snake::HasError());
  EXPECT_EQ(Snake::Instance(), nullptr);
  EXPECT_EQ(ErrorOf([] { Snake::Get(); }), "Singleton -- There is no Snake, because its creation has failed.");
}

TEST_F(SingletonTest, UsesFactoryFunctionAndCreationHook) {
  Plant* plant = Singleton<Plant>::Instance();
  EXPECT_TRUE(plant->isPotted);
  EXPECT_TRUE(plant->isWatered);
}

TEST_F(SingletonTest, CreatesMostDerivedListedClass) {
  // The lists mix both kinds of line ending and name a class that does not exist; neither may
  // disturb the choice. OldOakDesk wins over OakDesk and PineDesk by depth.
  List("Desk\r\nNoSuchClass\n", "OldOakDesk\nOakDesk\nPineDesk\n");
  Desk* desk = Desk::Instance();
  EXPECT_EQ(&desk->Type(), &OldOakDesk::StaticType());
  // The name comes from the base class that was asked for, not from the class that was created.
  EXPECT_EQ(desk->Name(), "_Desk");
  EXPECT_EQ(desk->Owner().Flags() & ObjectFlags::Hidden, ObjectFlags::Hidden);
  EXPECT_TRUE(SingletonDerivationHelper::IsBaseSingleton(Desk::StaticType()));
  EXPECT_TRUE(SingletonDerivationHelper::IsBaseSingleton(Plant::StaticType()));
  EXPECT_FALSE(SingletonDerivationHelper::IsDerivedSingleton(Desk::StaticType()));
  EXPECT_TRUE(SingletonDerivationHelper::IsDerivedSingleton(PineDesk::StaticType()));

  // Adding a second desk does not throw by itself; the conflict is reported by VerifyCreate().
  Desk* second = SceneObject::New("second")->Add<Desk>();
  EXPECT_EQ(ErrorOf([&] { second->VerifyCreate(); }),
            "Singleton -- Error Verifying Instance of Desk. Instance of static [" + desk->ToText() +
                "] is not the same as this instance [" + second->ToText() + "].");

  FrameLoop::Quit();
  FrameLoop::Finish();
  EXPECT_EQ(Desk::Instance(), nullptr);
  EXPECT_TRUE(Lamp::ShuttingDown());
  EXPECT_EQ(Lamp::Instance(), nullptr) << "never made before, and not any more";
}

TEST_F(SingletonTest, UsesExistingComponentInScene) {
  SceneObject::New("_Desk");  // an object with the singleton's name, but without the component
  SceneObject* object = SceneObject::New("placed");
  // The object is inactive while the component is added, which puts off the component's start
  // until SetActive(true).
  object->SetActive(false);
  Desk* placed = object->Add<Desk>();
  object->SetActive(true);
  EXPECT_EQ(Desk::Instance(), placed);
  EXPECT_EQ(Scenes::Find("_Desk"), nullptr);
  DestroyNow(object);
  EXPECT_FALSE(Desk::HasInstance());
  EXPECT_EQ(Desk::Instance()->Name(), "_Desk");
}

TEST_F(SingletonTest, CreatesNewInstanceAfterObjectWasDestroyed) {
  DestroyNow(&Lamp::Get().Owner());
  EXPECT_FALSE(Lamp::HasInstance());
  EXPECT_TRUE(Lamp::Instance()->Owner().Shown());
}

TEST_F(SingletonTest, ThrowsForTwoComponentsInScene) {
  SceneObject* object = SceneObject::New("both");
  object->SetActive(false);
  object->Add<Desk>();
  object->Add<Desk>();
  // The flag must be cleared again before Instance() is called, or that call would look like a
  // recursive one.
  Singleton<Desk>::State().initializing = true;  // so that both components are created without calling Instance()
  object->SetActive(true);
  Singleton<Desk>::State().initializing = false;
  EXPECT_TRUE(ErrorOf([] { Desk::Instance(); })
                  .starts_with("Singleton -- Multiple Singleton Objects Error! 2 objects of type Desk found loaded.\n"
                               "both.Desk["));
}

}  // namespace qorv
