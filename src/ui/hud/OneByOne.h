// The buttons and badges around the town of somebody who has just begun: nobody can follow all of them at once. When
// the last of the first lessons ends, the buttons come one after the other. Of the badges one shows, that of what
// matters most, and one more with each level of the town. A request to be a friend always has its own.
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class OneByOne final : public Component {
  QORV_TYPE(OneByOne, Component)
 public:
  void OnLateFrame() override;

 private:
  bool IsToCome(size_t a_button) const;
  bool IsGrown() const;
  void ShowAll();  // who signs in after the lessons may have a grown town, which lacks nothing
  void ShowButtons();
  void ShowMarks();

  std::vector<Ref<SceneObject>> m_buttons;  // in their order
  std::vector<Ref<SceneObject>> m_marks;    // the first matters most
  float m_secondsBetween = 0;               // two buttons
  int32_t m_untilLevel = 0;                 // of the town

  bool m_isTaught = false;  // he was, in this game: whoever comes back finds all of it
  float m_seconds = 0;      // since then, beside the town
};

}  // namespace qorv
