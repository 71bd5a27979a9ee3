#include "engine/screen/Visual.h"

#include <algorithm>

#include "engine/frame/FrameLoop.h"
#include "engine/view/Material.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

// The visuals that are currently fading.
class Fades {
 public:
  static void Add(Visual& a_visual, float a_to, float a_seconds) {
    [[maybe_unused]] static const bool registered = FrameLoop::Register(FrameLoop::Phase::Animators, &Fades::Step);
    Remove(a_visual);
    s_fades.push_back({&a_visual, a_visual.m_opacity, a_to, a_seconds, 0});
  }
  static void Remove(const Visual& a_visual) {
    std::erase_if(s_fades, [&](const Fade& a_fade) { return a_fade.visual.Peek() == &a_visual; });
  }
  // Ends the fade immediately with its final opacity.
  static void Finish(Visual& a_visual) {
    const auto fade = std::ranges::find(s_fades, &a_visual, [](const Fade& a_fade) { return a_fade.visual.Peek(); });
    if (fade == s_fades.end()) return;
    a_visual.m_opacity = fade->to;
    s_fades.erase(fade);
  }

 private:
  struct Fade {
    Ref<Visual> visual;
    float from;
    float to;
    float seconds;
    float passed;
  };

  static void Step() {
    std::erase_if(s_fades, [](Fade& a_fade) {
      if (!a_fade.visual) return true;
      a_fade.passed += Clock::Step();
      const bool isOver = a_fade.passed >= a_fade.seconds;
      a_fade.visual->m_opacity = isOver ? a_fade.to : Lerp(a_fade.from, a_fade.to, a_fade.passed / a_fade.seconds);
      a_fade.visual->MarkLooks();
      return isOver;
    });
  }

  static inline std::vector<Fade> s_fades;
};

QORV_DESCRIBE(Visual) {
  type.Namespace("Engine");
  type.Add("color", &Self::m_color).Then<&ScreenPart::FieldWasWritten>();
  type.Add("material", &Self::m_material).Then<&ScreenPart::FieldWasWritten>();
  type.Add("takesHits", &Self::m_takesHits).Then<&ScreenPart::FieldWasWritten>();
}

Visual::Visual() = default;
Visual::~Visual() = default;

void Visual::SetColor(Color a_color) {
  if (m_color == a_color) return;
  m_color = a_color;
  MarkMesh();
}

const Ref<Material>& Visual::GetMaterial() const {
  return m_material ? m_material : DefaultMaterial();
}

void Visual::SetMaterial(Ref<Material> a_material) {
  if (m_material == a_material) return;
  m_material = std::move(a_material);
  MarkLooks();
}

void Visual::SetTakesHits(bool a_takes) {
  if (m_takesHits == a_takes) return;
  m_takesHits = a_takes;
  MarkLooks();
}

void Visual::SetTint(Color a_tint) {
  if (m_tint == a_tint) return;
  m_tint = a_tint;
  MarkLooks();
}

void Visual::FadeTo(float a_opacity, float a_seconds) {
  if (a_seconds > 0 && Running()) {
    Fades::Add(*this, a_opacity, a_seconds);
    return;
  }
  Fades::Remove(*this);
  m_opacity = a_opacity;
  MarkLooks();
}

void Visual::OnDisabled() {
  ScreenPart::OnDisabled();
  Fades::Finish(*this);  // a hidden visual, possibly in a pool, must not remain half transparent
}

const std::vector<ScreenVertex>& Visual::Vertices() {
  if (m_isMeshOld) {
    m_isMeshOld = false;  // reset first, so that changes during BuildMesh are not lost
    m_vertices.clear();
    BuildMesh(m_vertices);
    Vector2 min = m_vertices.empty() ? Vector2() : m_vertices[0].at.XY();
    Vector2 max = min;
    for (const ScreenVertex& vertex : m_vertices) {
      min = {std::min(min.x, vertex.at.x), std::min(min.y, vertex.at.y)};
      max = {std::max(max.x, vertex.at.x), std::max(max.y, vertex.at.y)};
    }
    m_bounds = Rect::FromCorners(min, max);
  }
  return m_vertices;
}

void Visual::Draw(float /*a_density*/, std::vector<ScreenVertex>& a_vertices) {
  const std::vector<ScreenVertex>& own = Vertices();
  a_vertices.insert(a_vertices.end(), own.begin(), own.end());
}

void Visual::OnResized(bool /*a_width*/, bool /*a_height*/) {
  MarkMesh();
}

void Visual::OnFieldWritten() {
  MarkLayout();
  MarkMesh();
}

void Visual::MarkMesh() {
  m_isMeshOld = true;
  MarkLooks();
}

void Visual::AddPiece(std::vector<ScreenVertex>& a_vertices, const Rect& a_at, const Rect& a_uv, Color a_color) {
  ScreenVertex vertex;
  vertex.color = Color32(a_color);
  const Vector2 min = a_at.Min();
  const Vector2 max = a_at.Max();
  const Vector2 uvMin = a_uv.Min();
  const Vector2 uvMax = a_uv.Max();
  auto add = [&](Vector2 a_place, Vector2 a_picture) {
    vertex.at = Vector3(a_place);
    vertex.uv = a_picture;
    a_vertices.push_back(vertex);
  };
  add(min, uvMin);
  add({min.x, max.y}, {uvMin.x, uvMax.y});
  add(max, uvMax);
  add({max.x, min.y}, {uvMax.x, uvMin.y});
}

}  // namespace qorv
