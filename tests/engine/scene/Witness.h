// A component that records its hooks in a shared log. A test can add functions that run in a hook.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "driver/TestClock.h"
#include "engine/scene/Scenes.h"

namespace qorv {

class Witness : public Component {
  QORV_TYPE(Witness, Component)
 public:
  using Hook = std::function<void(Witness&)>;
  std::map<std::string, Hook> on;
  int number = 42;
  Ref<Witness> partner;

  static inline std::vector<std::string> s_log;
  static std::vector<std::string> TakeLog() { return std::exchange(s_log, {}); }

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
  void OnPaused(bool a_paused) override { Note(a_paused ? "paused" : "resumed"); }
  void OnFocus(bool a_focused) override { Note(a_focused ? "focused" : "unfocused"); }
  void OnQuit() override { Note("quit"); }
  void OnChildrenChanged() override { Note("children"); }
};

struct SceneTest : testing::Test {
  TestClock clock;

  static std::vector<std::string> TakeLog() { return Witness::TakeLog(); }

  // Creates a template with a Witness, so that functions can be added before it enters the scene.
  static Witness& Template(const std::string& a_name, SceneObject* a_parent = nullptr) {
    static std::vector<Ref<SceneObject>> s_templates;
    if (a_parent) return *SceneObject::New(a_name, a_parent)->Add<Witness>();
    s_templates.push_back(SceneObject::NewTemplate(a_name));
    return *s_templates.back()->Add<Witness>();
  }
  static Witness& Live(const std::string& a_name, SceneObject* a_parent = nullptr) {
    return *SceneObject::New(a_name, a_parent)->Add<Witness>();
  }
};

}  // namespace qorv
