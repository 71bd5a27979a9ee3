// Blocks all taps with a screen over everything, until the last copy of the returned ClickBlock is destroyed.
#pragma once

#include <memory>

namespace qorv {

class ClickBlock {
 public:
  static ClickBlock Begin();
  ClickBlock() = default;  // blocks nothing

 private:
  std::shared_ptr<void> m_screen;  // shared by all copies; closes the screen when the last one is destroyed
};

}  // namespace qorv
