#include "client/effects/Shape.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Shape) {}

QORV_DESCRIBE(CircleShape) {}

QORV_DESCRIBE(RectangleShape) {}

Shape::~Shape() = default;

std::vector<Ref<Shape>> Shape::InitializeTargetIndicators(Ref<CombatPower> /*a_power*/) {
  NotBuilt("Shape::InitializeTargetIndicators");
}
const std::vector<UserShape>& Shape::CreateShape() {
  NotBuilt("Shape::CreateShape");
}
void Shape::Destroy() {
  NotBuilt("Shape::Destroy");
}
bool Shape::HasUsers() {
  NotBuilt("Shape::HasUsers");
}
void Shape::DestroyUserShape(size_t /*a_index*/) {
  NotBuilt("Shape::DestroyUserShape");
}

void CircleShape::UpdatePosition(const Vector3& /*a_touchPos*/) {
  NotBuilt("CircleShape::UpdatePosition");
}
void CircleShape::CreateUserShape(TargetableInstance* /*a_unit*/) {
  NotBuilt("CircleShape::CreateUserShape");
}

void RectangleShape::UpdatePosition(const Vector3& /*a_touchPos*/) {
  NotBuilt("RectangleShape::UpdatePosition");
}
void RectangleShape::CreateUserShape(TargetableInstance* /*a_unit*/) {
  NotBuilt("RectangleShape::CreateUserShape");
}

}  // namespace qorv
