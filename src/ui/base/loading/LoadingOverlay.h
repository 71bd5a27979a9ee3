// Covers the screens, or what lies below one object, as long as somebody waits for an answer. Everyone who waits has an
// id; the last one to go takes the overlay away.
#pragma once

#include <string>

#include "foundation/Ref.h"

namespace qorv {

class SceneObject;

class LoadingOverlay {
 public:
  static void Push(const std::string& a_requestID) { Push(true, nullptr, a_requestID); }
  static void Push(bool a_modal, SceneObject* a_parent, const std::string& a_requestID);
  static void Pop(const std::string& a_requestID) { Pop(nullptr, a_requestID); }
  static void Pop(SceneObject* a_parent, const std::string& a_requestID);

  static int32_t ModalTID();
  static int32_t NonModalTID();
};

}  // namespace qorv
