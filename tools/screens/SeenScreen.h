// A screen as a player has it before him: what stands there, and what a finger can do. Objects are named by a path
// whose names need not follow each other directly: "Tabs/Towers" is the first Towers anywhere below the first Tabs.
//
// What is done takes the frames that it needs. Each operation gives an empty text, or why a player could not do it.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/SceneObject.h"

namespace qorv {

class SeenScreen {
 public:
  explicit SeenScreen(SceneObject* a_top) : m_top(a_top) {}

  SceneObject* Top() const { return m_top.Get(); }  // none once it was destroyed
  bool IsOpen() const { return m_top && m_top->Shown(); }
  template <class T>
  T* Get() const {
    return m_top ? m_top->GetInChildren<T>(true) : nullptr;
  }

  // Of several the first that is shown. An empty path is the screen itself.
  SceneObject* Find(std::string_view a_path) const;
  bool IsShown(std::string_view a_path) const;
  // Of the first label there, as the player reads it; empty when it is hidden.
  std::string Text(std::string_view a_path) const;

  // Lists are scrolled to what they hold.
  std::string Press(std::string_view a_path) const;
  std::string Hold(std::string_view a_path, float a_seconds) const;
  std::string Drag(std::string_view a_path, Vector2 a_by) const;  // canvas units
  std::string DragTo(std::string_view a_path, std::string_view a_target) const;
  // Into a text field, in place of what it holds.
  std::string Type(std::string_view a_path, std::string_view a_text) const;
  static void PressBack();

 private:
  std::string Reach(std::string_view a_path, Vector2& a_at) const;
  static void Swipe(Vector2 a_from, Vector2 a_to);

  Ref<SceneObject> m_top;
};

}  // namespace qorv
