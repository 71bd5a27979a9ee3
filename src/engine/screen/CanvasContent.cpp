#include "engine/screen/CanvasContent.h"

#include <algorithm>
#include <cmath>

#include "engine/screen/Canvas.h"
#include "engine/screen/Effects.h"
#include "engine/screen/HitFilter.h"
#include "engine/screen/PlaneHit.h"
#include "engine/screen/Visual.h"
#include "engine/screen/text/GlyphAtlas.h"
#include "engine/view/Camera.h"
#include "engine/view/Drawn.h"
#include "engine/view/Material.h"
#include "foundation/time/Clock.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

namespace {

Vector3 Column(const Matrix4x4& a_matrix, int a_column) {
  return {a_matrix(0, a_column), a_matrix(1, a_column), a_matrix(2, a_column)};
}

// Returns the bounding box of the area in canvas space.
Rect BoxOf(const Rect& a_area, const Matrix4x4& a_toCanvas) {
  const Vector2 right = Column(a_toCanvas, 0).XY();
  const Vector2 up = Column(a_toCanvas, 1).XY();
  const Vector2 center = Column(a_toCanvas, 3).XY() + right * a_area.Center().x + up * a_area.Center().y;
  const Vector2 half((std::abs(right.x) * a_area.width + std::abs(up.x) * a_area.height) / 2,
                     (std::abs(right.y) * a_area.width + std::abs(up.y) * a_area.height) / 2);
  return Rect::FromCorners(center - half, center + half);
}

Rect Common(const Rect& a_one, const Rect& a_other) {
  const Vector2 min(std::max(a_one.x, a_other.x), std::max(a_one.y, a_other.y));
  const Vector2 max(std::min(a_one.Max().x, a_other.Max().x), std::min(a_one.Max().y, a_other.Max().y));
  return {min.x, min.y, std::max(max.x - min.x, 0.0f), std::max(max.y - min.y, 0.0f)};
}

// Returns the child's transform, given that of its parent. Rotation is handled separately, because it is rare.
Matrix4x4 Below(const Matrix4x4& a_parent, const SceneObject& a_child) {
  const Quaternion rotation = a_child.LocalRotation();
  const Vector3 at = a_child.LocalPosition();
  const Vector3 scale = a_child.LocalScale();
  if (rotation != Quaternion::Identity) return a_parent * Matrix4x4::FromPlacement(at, rotation, scale);
  Matrix4x4 result = a_parent;
  for (int row = 0; row < 3; ++row) {
    result(row, 3) += a_parent(row, 0) * at.x + a_parent(row, 1) * at.y + a_parent(row, 2) * at.z;
    result(row, 0) *= scale.x;
    result(row, 1) *= scale.y;
    result(row, 2) *= scale.z;
  }
  return result;
}

bool PassesFilters(const Visual& a_visual, Vector2 a_pixel, const Camera* a_camera) {
  const std::vector<Ref<Component>>& components = a_visual.Owner().Components();
  for (size_t i = 0; i < components.size(); ++i) {
    auto* filter = dynamic_cast<HitFilter*>(components[i].Get());
    if (filter && components[i]->Enabled() && !filter->TakesHit(a_pixel, a_camera)) return false;
  }
  return true;
}

bool HasTester(const Canvas& a_canvas) {
  const HitTester* tester = a_canvas.Get<HitTester>();
  return tester && tester->Enabled();
}

// Compares the positions in the tree. Neither canvas may be below the other.
bool ComesBefore(const Canvas* a_one, const Canvas* a_other) {
  const SceneObject* one = &a_one->Owner();
  const SceneObject* other = &a_other->Owner();
  const int deeper = a_one->Place().Depth() - a_other->Place().Depth();
  for (int i = 0; i < deeper; ++i) one = one->Parent();
  for (int i = 0; i > deeper; --i) other = other->Parent();
  while (one->Parent() != other->Parent()) {
    one = one->Parent();
    other = other->Parent();
  }
  return one->Order() < other->Order();
}

}  // namespace

void CanvasContent::Collect() {
  m_fromWorld = m_root.Owner().WorldToLocal();
  for (Layer& layer : m_layers) {
    layer.entries.clear();
    layer.hits.clear();
    layer.drawing.models.clear();
    layer.isDrawingOld = true;
  }
  m_layerCount = 0;
  StartLayer(m_root.Order(), m_root.Id());
  State state;
  if (m_root.InWorld()) state.isTested = HasTester(m_root);
  Add(m_root.Owner(), state);
}

void CanvasContent::Add(const SceneObject& a_object, State a_state) {
  const ScreenRect* rect = a_object.Rect();
  const std::vector<Ref<Component>>& components = a_object.Components();
  bool hasVisuals = false;
  bool hasModels = false;
  // Process masks, groups and canvases first: they apply to the visuals of the same object, regardless of the order of
  // the components.
  for (const Ref<Component>& reference : components) {
    const Component& component = *reference.Peek();
    const TypeInfo& type = component.Type();
    hasModels |= type.Is(Drawn::StaticType());
    if (!component.Enabled()) continue;
    if (type.Is(Visual::StaticType())) {
      hasVisuals = true;
    } else if (&type == &FadeGroup::StaticType()) {
      const auto& group = static_cast<const FadeGroup&>(component);
      a_state.opacity *= group.Opacity();
      a_state.takesHits &= group.BlocksHits();
    } else if (&type == &ViewMask::StaticType()) {
      const Rect box = BoxOf(static_cast<const ViewMask&>(component).Area(), a_state.toCanvas);
      a_state.clip = a_state.clip ? Common(*a_state.clip, box) : box;
    } else if (&type == &Canvas::StaticType() && &component != &m_root) {
      AddInner(static_cast<const Canvas&>(component), a_state);
    }
  }
  if (hasVisuals) {
    for (const Ref<Component>& component : components) {
      if (!component.Peek()->Type().Is(Visual::StaticType()) || !component.Peek()->Enabled()) continue;
      AddVisual(static_cast<Visual&>(*component.Peek()), a_state);
    }
  }
  if (hasModels && rect) AddModels(a_object, a_state);
  const Matrix4x4 toCanvas = a_state.toCanvas;
  for (int i = 0; i < a_object.ChildCount(); ++i) {
    const SceneObject& child = *a_object.Child(i);
    if (rect && !child.Rect() && child.GetInChildren<Drawn>(true)) AddModels(child, a_state);
    if (!child.Shown()) continue;
    a_state.toCanvas = Below(toCanvas, child);
    Add(child, a_state);
  }
}

// Handles a canvas below the root canvas.
void CanvasContent::AddInner(const Canvas& a_canvas, State& a_state) {
  a_state.isTested = HasTester(a_canvas);
  if (!a_canvas.OwnOrder()) return;
  a_state.layer = StartLayer(a_canvas.Order(), a_canvas.Id());
}

size_t CanvasContent::StartLayer(int a_order, uint32_t a_id) {
  const size_t place = m_layerCount++;
  if (m_layers.size() < m_layerCount) m_layers.emplace_back();
  m_layers[place].order = a_order;
  m_layers[place].id = a_id;
  m_layers[place].newest = place;
  return place;
}

// Adds the models on the object. If the object is not a screen control, a_top stands for its whole tree.
void CanvasContent::AddModels(const SceneObject& a_top, const State& a_state) {
  if (!m_root.IsOverlaid()) return;
  const ScreenDrawing& newest = m_layers[m_layers[a_state.layer].newest].drawing;
  if (!newest.models.empty() && newest.modelClip != a_state.clip) {
    const size_t part = StartLayer(m_layers[a_state.layer].order, a_top.Id());
    m_layers[a_state.layer].newest = part;
  }
  ScreenDrawing& drawing = m_layers[m_layers[a_state.layer].newest].drawing;
  drawing.models.push_back(a_top.Id());
  drawing.modelClip = a_state.clip;
}

void CanvasContent::AddVisual(Visual& a_visual, const State& a_state) {
  if (!m_layers[m_layers[a_state.layer].newest].drawing.models.empty()) {
    const size_t part = StartLayer(m_layers[a_state.layer].order, a_visual.Id());  // the visual is on top of the models
    m_layers[a_state.layer].newest = part;
  }
  Layer& layer = m_layers[m_layers[a_state.layer].newest];
  layer.entries.push_back({&a_visual, a_state.toCanvas, a_state.clip, a_state.opacity});
  if (!a_state.takesHits || !a_state.isTested || !a_visual.TakesHits()) return;
  Rect box = BoxOf(a_visual.Place().Area(), a_state.toCanvas);
  if (a_state.clip) box = Common(box, *a_state.clip);
  if (box.width > 0 && box.height > 0) layer.hits.push_back({box, layer.entries.size() - 1});
}

const std::vector<CanvasContent::Ordered>& CanvasContent::AllLayers() {
  static std::vector<Ordered> layers;
  layers.clear();
  static std::vector<Canvas*> roots;
  roots.clear();
  std::ranges::copy_if(Canvases(), std::back_inserter(roots), &Canvas::IsRoot);
  std::ranges::sort(roots, &ComesBefore);
  int sequence = 0;
  for (Canvas* root : roots) {
    CanvasContent& content = Of(*root);
    float nearness = 0;
    if (root->InWorld()) {
      content.m_fromWorld = root->Owner().WorldToLocal();
      const Camera* camera = root->GetCamera();
      if (camera) nearness = -camera->WorldToViewport(root->Owner().Position()).z;
    }
    for (size_t i = 0; i < content.m_layerCount; ++i) {
      layers.push_back({&content, &content.m_layers[i], root->IsOverlaid(), nearness, sequence++});
    }
  }
  std::sort(layers.begin(), layers.end(), [](const Ordered& a, const Ordered& b) {
    return std::tie(a.isOverlaid, a.layer->order, a.nearness, a.sequence) <
           std::tie(b.isOverlaid, b.layer->order, b.nearness, b.sequence);
  });
  return layers;
}

bool CanvasContent::IsOnDisplay() const {
  if (m_root.IsOverlaid()) return true;
  const Camera* camera = m_root.GetCamera();
  if (!camera || camera->Target() || !camera->Running()) return false;
  return !m_root.InWorld() || camera->Sees(m_root.Owner().Layer());
}

const Texture* CanvasContent::Entry::DrawnTexture() const {
  return visual->DrawnTexture();
}

std::vector<std::pair<const Canvas*, CanvasContent::Entry>> CanvasContent::AllEntries() {
  std::vector<std::pair<const Canvas*, Entry>> all;
  for (const Ordered& ordered : AllLayers()) {
    if (!ordered.content->IsOnDisplay()) continue;
    for (const Entry& entry : ordered.layer->entries) all.emplace_back(&ordered.content->m_root, entry);
  }
  return all;
}

void CanvasContent::HitAll(Vector2 a_pixel, std::vector<Visual*>& a_found, bool a_first) {
  const std::vector<Ordered>& layers = AllLayers();
  for (size_t i = layers.size(); i-- > 0;) {
    layers[i].content->HitLayer(*layers[i].layer, a_pixel, a_found, a_first);
    if (a_first && !a_found.empty()) return;
  }
}

void CanvasContent::HitLayer(const Layer& a_layer, Vector2 a_pixel, std::vector<Visual*>& a_found, bool a_first) const {
  if (!IsOnDisplay()) return;
  const Camera* camera = m_root.GetCamera();
  const Ray world = camera ? camera->PixelRay(a_pixel) : Ray{Vector3(a_pixel, -1e4f), Vector3::Forward};
  const Ray ray{m_fromWorld.Point(world.origin), m_fromWorld.Direction(world.direction)};
  // With a camera, rays are not perpendicular to the canvas, so the bounding boxes cannot be used.
  const bool boxesCount = !camera;

  for (size_t i = a_layer.hits.size(); i-- > 0;) {
    const Hit& hit = a_layer.hits[i];
    if (boxesCount && !hit.box.Contains(ray.origin.XY())) continue;
    const Entry& entry = a_layer.entries[hit.entry];
    Vector2 local;
    if (!MeetPlane(entry.toCanvas, ray, local) || !entry.visual->Place().Area().Contains(local)) continue;
    if (entry.clip && !entry.clip->Contains(entry.toCanvas.Point(Vector3(local)).XY())) continue;
    if (!PassesFilters(*entry.visual, a_pixel, camera)) continue;
    a_found.push_back(entry.visual);
    if (a_first) return;
  }
}

const std::vector<const ScreenDrawing*>& CanvasContent::DrawAll() {
  static std::vector<const ScreenDrawing*> drawings;
  // Repeated, since adding new letters may change the positions of all letters in GlyphAtlas.
  for (int attempt = 0; attempt < 3; ++attempt) {
    drawings.clear();
    const uint32_t letters = GlyphAtlas::Order();
    for (const Ordered& ordered : AllLayers()) {
      Layer& layer = *ordered.layer;
      const bool hasRested = layer.hasScaledLetters && layer.drawnIn != Clock::Frame();
      if (layer.isDrawingOld || hasRested || layer.letterOrder != GlyphAtlas::Order()) {
        ordered.content->DrawLayer(layer);
      }
      const SceneObject& root = ordered.content->m_root.Owner();
      layer.drawing.toWorld = root.LocalToWorld();
      layer.drawing.layer = root.Layer();
      drawings.push_back(&layer.drawing);
    }
    if (letters == GlyphAtlas::Order()) break;
  }
  return drawings;
}

void CanvasContent::DrawLayer(Layer& a_layer) {
  a_layer.isDrawingOld = false;
  a_layer.letterOrder = GlyphAtlas::Order();
  a_layer.hasScaledLetters = false;
  a_layer.drawnIn = Clock::Frame();
  ScreenDrawing& drawing = a_layer.drawing;
  drawing.id = a_layer.id;
  drawing.inWorld = m_root.InWorld();
  drawing.camera = drawing.inWorld ? nullptr : m_root.GetCamera();
  drawing.order = a_layer.order;
  drawing.vertices.clear();
  drawing.indices.clear();
  drawing.runs.clear();
  static uint32_t s_changes = 0;  // shared by all layers, because a layer may be reused for another canvas
  drawing.change = ++s_changes;
  for (const Entry& entry : a_layer.entries) DrawEntry(entry, a_layer);
}

bool CanvasContent::IsSeen(const Entry& a_entry) const {
  constexpr float c_effects = 32;  // maximum distance of shadows from their visual
  // Objects in front of the plane of the canvas may still be visible.
  if (!a_entry.clip && !m_root.IsOverlaid()) return true;
  const Rect seen = a_entry.clip.value_or(m_root.Place().Area());
  if (seen.width <= 0 || seen.height <= 0) return false;
  const Rect box = BoxOf(a_entry.visual->Bounds(), a_entry.toCanvas);
  return box.Overlaps(
      {seen.x - c_effects, seen.y - c_effects, seen.width + 2 * c_effects, seen.height + 2 * c_effects});
}

// Returns the scale for which the letters are rendered. Rendering them for every scale of a window that opens would
// take several milliseconds per frame. So they keep their size during small changes, until the scale has been the same
// for a frame.
float CanvasContent::LetterScale(Visual& a_visual, float a_scale, Layer& a_layer) {
  constexpr float c_small = 0.15f;
  if (a_visual.m_drawnScale != a_scale) {
    a_visual.m_drawnScale = a_scale;
    a_visual.m_scaledIn = Clock::Frame();
  }
  const bool isChanging = a_visual.m_scaledIn == Clock::Frame();
  const bool isClose = std::abs(a_scale - a_visual.m_letterScale) < c_small * a_visual.m_letterScale;
  if (!isChanging || !isClose) a_visual.m_letterScale = a_scale;
  a_layer.hasScaledLetters |= a_visual.m_letterScale != a_scale;
  return a_visual.m_letterScale;
}

void CanvasContent::DrawEntry(const Entry& a_entry, Layer& a_layer) const {
  Visual& visual = *a_entry.visual;
  const float opacity = a_entry.opacity * visual.m_opacity;
  if (!(opacity > 0) || !IsSeen(a_entry)) return;

  ScreenDrawing& drawing = a_layer.drawing;
  const size_t first = drawing.vertices.size();
  const float scale = Column(a_entry.toCanvas, 0).Magnitude();
  const float density = m_root.Density() * (visual.DrawnGlyphs() ? LetterScale(visual, scale, a_layer) : scale);
  visual.Draw(density, drawing.vertices);
  const size_t count = drawing.vertices.size() - first;
  if (count == 0) return;
  Tint(drawing, first, visual.m_tint.WithAlpha(visual.m_tint.a * opacity));
  // Transparent pictures, which only receive taps, can be as large as the display.
  const auto isClear = [](const ScreenVertex& a_vertex) { return a_vertex.color.a == 0; };
  if (std::all_of(drawing.vertices.begin() + static_cast<std::ptrdiff_t>(first), drawing.vertices.end(), isClear)) {
    return drawing.vertices.resize(first);
  }
  AddEffects(visual, density, count, drawing);
  const Vector3 right = Column(a_entry.toCanvas, 0);
  const Vector3 up = Column(a_entry.toCanvas, 1);
  const Vector3 origin = Column(a_entry.toCanvas, 3);
  for (size_t i = first; i < drawing.vertices.size(); ++i) {
    Vector3& at = drawing.vertices[i].at;
    at = origin + right * at.x + up * at.y;
  }

  ScreenRun run;
  run.texture = visual.DrawnTexture();
  run.glyphs = visual.DrawnGlyphs();
  run.material = visual.GetMaterial().Get();
  run.clip = a_entry.clip;
  run.firstIndex = static_cast<uint32_t>(drawing.indices.size());
  for (size_t i = first; i + 3 < drawing.vertices.size(); i += 4) {
    const auto corner = static_cast<uint32_t>(i);
    drawing.indices.insert(drawing.indices.end(), {corner, corner + 1, corner + 2, corner, corner + 2, corner + 3});
  }
  run.indexCount = static_cast<uint32_t>(drawing.indices.size()) - run.firstIndex;
  ScreenRun* last = drawing.runs.empty() ? nullptr : &drawing.runs.back();
  if (last && last->LooksLike(run)) {
    last->indexCount += run.indexCount;
  } else {
    drawing.runs.push_back(run);
  }
}

void CanvasContent::Tint(ScreenDrawing& a_drawing, size_t a_first, Color a_tint) {
  if (a_tint == Color::White) return;
  for (size_t i = a_first; i < a_drawing.vertices.size(); ++i) {
    Color32& color = a_drawing.vertices[i].color;
    color = Color32(static_cast<Color>(color) * a_tint);
  }
}

// Inserts the copies for shadows before the visual's own vertices, so that they are drawn behind it.
void CanvasContent::AddEffects(Visual& a_visual, float a_density, size_t a_count, ScreenDrawing& a_drawing) {
  std::vector<ScreenVertex>& vertices = a_drawing.vertices;
  const std::vector<Ref<Component>>& components = a_visual.Owner().Components();
  for (auto component = components.rbegin(); component != components.rend(); ++component) {
    if (!component->Peek()->Type().Is(Shadow::StaticType()) || !(*component)->Enabled()) continue;
    const auto& shadow = static_cast<const Shadow&>(*component->Peek());
    const Color32 color(shadow.GetColor());
    const Rim* rim = shadow.Is(Rim::StaticType()) ? static_cast<const Rim*>(&shadow) : nullptr;
    const std::vector<ScreenVertex>* grown = rim ? a_visual.DrawRim(a_density, rim->Width()) : nullptr;
    if (grown && grown->size() != a_count) grown = nullptr;
    for (Vector2 offset : grown ? rim->OffsetsOfGrown() : shadow.Offsets()) {
      const size_t start = vertices.size() - a_count;
      vertices.resize(vertices.size() + a_count);
      for (size_t i = start; i < start + a_count; ++i) {
        vertices[i + a_count] = vertices[i];
        if (grown) {
          vertices[i].at = (*grown)[i - start].at;
          vertices[i].uv = (*grown)[i - start].uv;
        }
        vertices[i].at += Vector3(offset);
        const int opacity = vertices[i].color.a * color.a / 255;  // as transparent as the visual at this point
        vertices[i].color = {color.r, color.g, color.b, static_cast<uint8_t>(opacity)};
      }
    }
  }
}

const std::vector<const ScreenDrawing*>& ScreenDrawing::All() {
  return CanvasContent::DrawAll();
}

}  // namespace qorv
