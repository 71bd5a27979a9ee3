#include "engine/screen/Canvas.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/screen/CanvasContent.h"
#include "engine/screen/Display.h"
#include "engine/screen/Label.h"
#include "engine/screen/Layout.h"
#include "engine/screen/PlaneHit.h"
#include "engine/view/Camera.h"
#include "foundation/types/Describe.h"

namespace qorv {

namespace {

// All shown canvases, including nested ones, in the order of showing.
std::vector<Canvas*> s_shown;

}  // namespace

QORV_DESCRIBE(Canvas) {
  type.Namespace("Engine");
  type.Add("camera", &Self::m_camera).Then<&ScreenPart::FieldWasWritten>();
  type.Add("distance", &Self::m_distance).Then<&ScreenPart::FieldWasWritten>();
  type.Add("inWorld", &Self::m_inWorld).Then<&ScreenPart::FieldWasWritten>();
  type.Add("ownOrder", &Self::m_ownOrder).Then<&ScreenPart::FieldWasWritten>();
  type.Add("order", &Self::m_order).Then<&ScreenPart::FieldWasWritten>();
}

Canvas::Canvas() = default;
Canvas::~Canvas() = default;

void Canvas::OnAttached() {
  ScreenPart::OnAttached();
  Place().m_canvas = this;
}

void Canvas::OnCreated() {
  FitToDisplay();  // so that the size is correct in OnCreated of other components
}

void Canvas::OnEnabled() {
  ScreenPart::OnEnabled();
  FitToDisplay();
  s_shown.push_back(this);
}

void Canvas::OnDisabled() {
  ScreenPart::OnDisabled();
  std::erase(s_shown, this);
}

void Canvas::OnDestroyed() {
  m_content.reset();
}

const Canvas* Canvas::Above() const {
  for (const SceneObject* object = Owner().Parent(); object; object = object->Parent()) {
    if (object->Rect() && object->Rect()->m_canvas) return object->Rect()->m_canvas.Peek();
  }
  return nullptr;
}

const Canvas& Canvas::Root() const {
  const Canvas* root = this;
  while (const Canvas* above = root->Above()) root = above;
  return *root;
}

Camera* Canvas::GetCamera() const {
  return m_inWorld ? Camera::Main() : m_camera.Get();
}

void Canvas::SetCamera(Ref<Camera> a_camera) {
  if (m_camera == a_camera) return;
  m_camera = std::move(a_camera);
  OnFieldWritten();
}

void Canvas::SetDistance(float a_distance) {
  if (m_distance == a_distance) return;
  m_distance = a_distance;
  OnFieldWritten();
}

void Canvas::SetInWorld(bool a_inWorld) {
  if (m_inWorld == a_inWorld) return;
  m_inWorld = a_inWorld;
  OnFieldWritten();
}

void Canvas::SetOwnOrder(bool a_isOwn) {
  if (m_ownOrder == a_isOwn) return;
  m_ownOrder = a_isOwn;
  MarkLooks();
}

void Canvas::SetOrder(int a_order) {
  if (m_order == a_order) return;
  m_order = a_order;
  MarkLooks();
}

void Canvas::Raise(SceneObject& a_part, int a_order) {
  Canvas* canvas = a_part.Get<Canvas>();
  if (!canvas) canvas = a_part.Add<Canvas>();
  if (!a_part.Get<HitTester>()) a_part.Add<HitTester>();
  canvas->SetOwnOrder(true);
  canvas->SetOrder(a_order);
}

void Canvas::OnFieldWritten() {
  FitToDisplay();
  MarkLooks();
}

void Canvas::FitToDisplay() {
  SceneObject& owner = Owner();
  if (owner.IsTemplate() || m_inWorld || !IsRoot()) return;
  const Camera* camera = m_camera.Get();
  const Vector2 pixels(static_cast<float>(camera ? camera->PixelWidth() : Display::Width()),
                       static_cast<float>(camera ? camera->PixelHeight() : Display::Height()));
  const ScreenScale* scale = Get<ScreenScale>();
  const Vector2 size = scale && scale->Enabled() ? scale->SizeOn(pixels) : pixels;
  if (!(size.x > 0 && size.y > 0)) return;
  m_density = pixels.x / size.x;

  Vector3 at = Vector3(pixels * 0.5f);
  Quaternion rotation;
  float unit = m_density;
  if (camera) {
    const SceneObject& eye = camera->Owner();
    constexpr float c_half = std::numbers::pi_v<float> / 360;
    unit = 2 * m_distance * std::tan(camera->fieldOfView * c_half) / size.y;
    rotation = eye.Rotation();
    at = eye.Position() + eye.Forward() * m_distance;
  }
  // Runs in every frame, so it only sets values that have changed and causes no unnecessary notifications.
  Place().SetPivot({0.5f, 0.5f});
  Place().SetSizeDelta(size);
  const SceneObject* parent = owner.Parent();
  const float parentScale = parent ? parent->WorldScale().x : 1;
  const Vector3 wanted = Vector3::One * (parentScale != 0 ? unit / parentScale : unit);
  if (owner.LocalScale() != wanted) owner.SetLocalScale(wanted);
  if (owner.Rotation() != rotation) owner.SetRotation(rotation);
  if (owner.Position() != at) owner.SetPosition(at);
}

void Canvas::FitAll() {
  const std::vector<Canvas*> canvases = s_shown;
  for (Canvas* canvas : canvases) canvas->FitToDisplay();
}

void Canvas::LooksChanged(const SceneObject& a_object) {
  for (const SceneObject* object = &a_object; object; object = object->Parent()) {
    Canvas* canvas = object->Rect() ? object->Rect()->m_canvas.Get() : nullptr;
    if (canvas) canvas->ContentChanged();
  }
}

void Canvas::UpdateNow() {
  FitAll();
  Layout::Run();
  Label::FinishChanged();
}

const std::vector<Canvas*>& CanvasContent::Canvases() {
  return s_shown;
}

CanvasContent& CanvasContent::Of(Canvas& a_root) {
  if (!a_root.m_content) a_root.m_content = std::make_unique<CanvasContent>(a_root);
  if (a_root.m_isContentOld) {
    a_root.m_isContentOld = false;
    a_root.m_content->Collect();
  }
  return *a_root.m_content;
}

bool Canvas::ScreenToLocal(const ScreenRect& a_rect, Vector2 a_pixel, const Camera* a_camera, Vector2& a_local) {
  const Ray ray = a_camera ? a_camera->PixelRay(a_pixel) : Ray{Vector3(a_pixel, -1e5f), Vector3::Forward};
  a_local = {};
  return MeetPlane(a_rect.Owner().LocalToWorld(), ray, a_local);
}

bool Canvas::WorldToLocal(const ScreenRect& a_rect, Vector3 a_point, const Camera* a_from, const Camera* a_camera,
                          Vector2& a_local) {
  a_local = {};
  const Vector3 pixel = a_from ? a_from->WorldToPixel(a_point) : a_point;
  if (a_from && pixel.z < 0) return false;
  return ScreenToLocal(a_rect, pixel.XY(), a_camera, a_local);
}

QORV_DESCRIBE(ScreenScale) {
  type.Namespace("Engine");
  type.Add("reference", &Self::m_reference).Then<&ScreenPart::FieldWasWritten>();
  type.Add("match", &Self::m_match).Then<&ScreenPart::FieldWasWritten>();
  type.Add("smallest", &Self::m_smallest).Then<&ScreenPart::FieldWasWritten>();
}

Vector2 ScreenScale::SizeOn(Vector2 a_display) const {
  if (!(m_reference.x > 0 && m_reference.y > 0 && a_display.x > 0 && a_display.y > 0)) return a_display;
  const Vector2 size = MatchedSize(a_display);
  return size * std::max({1.0f, m_smallest.x / size.x, m_smallest.y / size.y});
}

Vector2 ScreenScale::MatchedSize(Vector2 a_display) const {
  // Avoid rounding errors: the matched side has exactly the reference size.
  if (m_match <= 0) return {m_reference.x, a_display.y * m_reference.x / a_display.x};
  if (m_match >= 1) return {a_display.x * m_reference.y / a_display.y, m_reference.y};
  const float density =
      std::exp2(Lerp(std::log2(a_display.x / m_reference.x), std::log2(a_display.y / m_reference.y), m_match));
  return a_display / density;
}

void ScreenScale::SetReference(Vector2 a_size) {
  if (m_reference == a_size) return;
  m_reference = a_size;
  OnFieldWritten();
}

void ScreenScale::SetMatch(float a_match) {
  if (m_match == a_match) return;
  m_match = a_match;
  OnFieldWritten();
}

void ScreenScale::SetSmallest(Vector2 a_size) {
  if (m_smallest == a_size) return;
  m_smallest = a_size;
  OnFieldWritten();
}

void ScreenScale::OnFieldWritten() {
  if (Canvas* canvas = Get<Canvas>()) canvas->FitToDisplay();
}

void ScreenScale::OnEnabled() {
  OnFieldWritten();
}

void ScreenScale::OnDisabled() {
  OnFieldWritten();
}

QORV_DESCRIBE(HitTester) {
  type.Namespace("Engine");
}

}  // namespace qorv
