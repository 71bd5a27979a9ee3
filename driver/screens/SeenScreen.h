// A screen as the player sees and uses it. Objects are identified by a path that may leave out names: "Tabs/Towers" is
// the first "Towers" anywhere below the first "Tabs".
//
// Each action runs the frames that it needs. It returns an empty text, or the reason why a player could not do it.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/SceneObject.h"

namespace qorv {

class SeenScreen {
 public:
  explicit SeenScreen(SceneObject* a_top) : m_top(a_top) {}

  SceneObject* Top() const { return m_top.Get(); }  // null once it was destroyed
  bool IsOpen() const { return m_top && m_top->Shown(); }
  template <class T>
  T* Get() const {
    return m_top ? m_top->GetInChildren<T>(true) : nullptr;
  }

  // If several objects match, returns the first visible one. An empty path returns the screen itself.
  SceneObject* Find(std::string_view a_path) const;
  bool IsShown(std::string_view a_path) const;
  // Returns the visible text of the first label there, or an empty text if it is hidden.
  std::string Text(std::string_view a_path) const;

  // Scrolls lists to the control first.
  std::string Press(std::string_view a_path) const;
  std::string Hold(std::string_view a_path, float a_seconds) const;
  std::string Drag(std::string_view a_path, Vector2 a_by) const;  // canvas units
  std::string DragTo(std::string_view a_path, std::string_view a_target) const;
  // Replaces the content of a text field.
  std::string Type(std::string_view a_path, std::string_view a_text) const;
  static void PressBack();

 private:
  std::string FindTouchPoint(std::string_view a_path, Vector2& a_at) const;
  static void Swipe(Vector2 a_from, Vector2 a_to);

  Ref<SceneObject> m_top;
};

}  // namespace qorv
