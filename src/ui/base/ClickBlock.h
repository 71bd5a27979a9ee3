// Blocks all taps with a screen over everything, until every ClickBlock that Begin has returned is destroyed.
#pragma once

#include <memory>

namespace qorv {

class ClickBlock {
 public:
  static ClickBlock Begin();
  ClickBlock() = default;  // blocks nothing

 private:
  std::shared_ptr<void> m_screen;  // shared by all ClickBlocks; closes the screen when the last one is destroyed
};

}  // namespace qorv
