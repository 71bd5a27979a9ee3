// Keeps all taps away, by a screen over everything, for as long as anybody has one of these.
#pragma once

#include <memory>

namespace qorv {

class ClickBlock {
 public:
  static ClickBlock Begin();
  ClickBlock() = default;  // none

 private:
  std::shared_ptr<void> m_screen;  // a copy is one more holder
};

}  // namespace qorv
