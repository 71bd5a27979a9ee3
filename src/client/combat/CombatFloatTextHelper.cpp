/*
 * Creates a moving text for each damage number and remembers its direction until the popup reports
 * its end. ChooseDirection reads these records to find the least crowded way for the next number.
 * Initialize must come first, since without an owner no text is created.
 */
#include "client/combat/CombatFloatTextHelper.h"

#include <algorithm>

#include "client/combat/FloatTextWorldPopup.h"
#include "engine/scene/SceneObject.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

CombatFloatTextHelper::CombatFloatTextHelper() = default;
CombatFloatTextHelper::~CombatFloatTextHelper() = default;

bool CombatFloatTextHelper::IsInitialized() const {
  return m_chatNode != nullptr;
}
void CombatFloatTextHelper::Initialize(TargetableInstance& a_owner) {
  m_instance = &a_owner;
  m_chatNode = a_owner.GetChatNode();
}
void CombatFloatTextHelper::Reset() {
  m_instance = nullptr;
  m_chatNode = nullptr;
  m_activeFloatingText.clear();
}

// Prefers up while there is room, then the side with fewer numbers, then the side that was not used last.
CombatFloatTextHelper::FloatingTextDirection CombatFloatTextHelper::ChooseDirection() {
  using enum FloatingTextDirection;
  // Counts the texts of one direction that are still close to their start. Texts that are gone or
  // at least 20 units away no longer block it.
  const auto count = [&](FloatingTextDirection a_direction) {
    return std::ranges::count_if(m_activeFloatingText, [&](const FloatingTextRecord& a_record) {
      return a_record.m_direction == a_direction && a_record.m_floatText &&
             a_record.m_floatText->DistanceFromStart() < c_minimumDistance;
    });
  };
  const auto up = count(Up);
  const auto left = count(Left);
  const auto right = count(Right);
  // Three quick numbers after an initial Up: with counts 1, 0, 0 for up, left and right, the sides
  // tie and Right follows Left. With 1, 0, 1 Left is next, and with 1, 1, 1 it is Up again.
  if (up < 1 || (up <= left && up <= right)) return Up;
  if (left == right) {
    m_lastSideDirection = m_lastSideDirection == Left ? Right : Left;
  } else {
    m_lastSideDirection = left < right ? Left : Right;
  }
  return m_lastSideDirection;
}

void CombatFloatTextHelper::CreateTextAtChatNode(const std::string& a_text, int32_t a_fullDamage) {
  constexpr float c_lifetime = 0.5f;
  // Indexed by FloatingTextDirection, so the order must match the enum: Up, Left, Right.
  static constexpr Vector2 c_directions[] = {{0, 1}, {-1, 1}, {1, 1}};
  if (!m_instance) return;
  const FloatingTextDirection direction = ChooseDirection();
  const Vector2 way = c_directions[static_cast<size_t>(direction)];
  // Holds a reference to the helper, so the callback can still run late. After Reset it finds no
  // record and does nothing.
  const auto forget = [helper = Ref<CombatFloatTextHelper>(this)](const FloatTextWorldPopup* a_popup) {
    std::erase_if(helper->m_activeFloatingText,
                  [&](const FloatingTextRecord& a_record) { return a_record.m_floatText == a_popup; });
  };
  FloatTextWorldPopup* popup =
      m_chatNode ? FloatTextWorldPopup::CreateTextFollowTransform(a_text, m_chatNode.Get(), {}, Color::White, way,
                                                                  forget, c_lifetime)
                 : FloatTextWorldPopup::CreateTextAtWorldPoint(a_text, m_instance->Position().ToVector(), {},
                                                               Color::White, way, forget, c_lifetime);
  // Recorded after the choice, so a text does not count against itself.
  if (popup) m_activeFloatingText.push_back({popup, a_fullDamage, direction});
}

}  // namespace qorv
