#include "simulation/units/BehaviourNode.h"

namespace qorv {

bool BehaviourNode::Advance() {
  if (!m_frame || m_frame.done()) return false;
  m_frame.resume();
  return !m_frame.done();
}

}  // namespace qorv
