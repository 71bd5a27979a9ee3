// Covers all screens, or the children of one object, while requests are pending. Each request has an id; the overlay
// closes when the last one is popped.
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
