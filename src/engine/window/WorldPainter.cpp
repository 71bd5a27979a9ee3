#include "engine/window/WorldPainter.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/screen/Canvas.h"
#include "engine/screen/Layers.h"
#include "engine/view/Camera.h"
#include "engine/view/Light.h"
#include "engine/view/LineDrawn.h"
#include "engine/view/MeshDrawn.h"
#include "engine/view/Particles.h"

namespace qorv {

namespace {

bool IsSolid(int a_queue) {
  return a_queue <= Material::c_lastSolidQueue;
}

void SetRows(const Matrix4x4& a_place, Vector4 (&a_rows)[3]) {
  for (int row = 0; row < 3; ++row) {
    a_rows[row] = {a_place(row, 0), a_place(row, 1), a_place(row, 2), a_place(row, 3)};
  }
}

bool IsMirrored(const Matrix4x4& a_place) {
  auto column = [&](int a_column) { return Vector3(a_place(0, a_column), a_place(1, a_column), a_place(2, a_column)); };
  return Dot(Cross(column(0), column(1)), column(2)) < 0;
}

Vector3 SunAlong() {
  const Light* sun = Light::Sun();
  return sun ? sun->Owner().Forward() : Vector3(0.4f, -0.8f, 0.45f);
}

// The visible volume of a view, for skipping objects outside of it.
class Frustum {
 public:
  explicit Frustum(const Matrix4x4& a_viewProjection) {
    for (int i = 0; i < 6; ++i) {
      const float sign = i % 2 == 0 ? 1.0f : -1.0f;
      auto part = [&](int a_column) {
        return a_viewProjection(3, a_column) + sign * a_viewProjection(i / 2, a_column);
      };
      m_faces[i] = {part(0), part(1), part(2), part(3)};
    }
  }

  bool Sees(const Bounds& a_box) const {
    return std::ranges::all_of(m_faces, [&](const Vector4& a_face) {
      const float reach = std::abs(a_face.x) * a_box.extents.x + std::abs(a_face.y) * a_box.extents.y +
                          std::abs(a_face.z) * a_box.extents.z;
      return Dot(a_face.XYZ(), a_box.center) + a_face.w + reach >= 0;
    });
  }

 private:
  Vector4 m_faces[6];
};

// For a model on a canvas without a camera, returns the id of the root of the model's tree, as used in
// ScreenDrawing::models. Returns 0 for all other objects.
uint32_t TopOnScreen(const SceneObject& a_object) {
  const SceneObject* top = &a_object;
  while (top && !top->Rect() && !(top->Parent() && top->Parent()->Rect())) top = top->Parent();
  const Canvas* canvas = top ? top->GetInParents<Canvas>() : nullptr;
  return canvas && canvas->Root().IsOverlaid() ? top->Id() : 0;
}

}  // namespace

template <class T>
void WorldPainter::TextureBuffer::Fill(const std::vector<T>& a_items) {
  Upload(GL_TEXTURE_BUFFER, buffer, a_items, GL_STREAM_DRAW);
  glBindTexture(GL_TEXTURE_BUFFER, texture.Get());
  glTexBuffer(GL_TEXTURE_BUFFER, GL_RGBA32F, buffer.Get());
}

void WorldPainter::Apply(const MaterialValues& a_values, Surface& a_surface) {
  auto take = [&](const char* a_name, Vector4& a_value) {
    if (const Vector4* found = a_values.FindVector(a_name)) a_value = *found;
  };
  take(a_surface.shader == Shader::Ground ? "_TintColor" : "_Color", a_surface.values.color);
  take("_tintColor", a_surface.values.tint);
  take("_MainTex_ST", a_surface.values.textureScale);
  if (const float* found = a_values.FindNumber("_tintAmount")) a_surface.values.tintAmount = *found;
  if (const Ref<Texture>* found = a_values.FindTexture(Material::c_mainTexture)) a_surface.texture = found->Get();
}

WorldPainter::Surface WorldPainter::SurfaceOf(const Material* a_material) {
  Surface surface;
  surface.values.color = surface.values.tint = {1, 1, 1, 1};
  surface.values.textureScale = {1, 1, 0, 0};
  if (!a_material) return surface;
  surface.shader = FindShader(a_material->Shader());
  surface.queue = a_material->Queue();
  Apply(a_material->Values(), surface);
  return surface;
}

void WorldPainter::Gather() {
  m_items.clear();
  m_surfaces.clear();
  m_bones.clear();
  m_drawCalls = 0;
  for (const Drawn* drawn : Drawn::All()) Add(*drawn);

  glActiveTexture(GL_TEXTURE0 + ShaderPrograms::c_bones);
  m_boneBuffer.Fill(m_bones);
  glActiveTexture(GL_TEXTURE0 + ShaderPrograms::c_picture);
}

void WorldPainter::Add(const Drawn& a_drawn) {
  Item item;
  const TypeInfo& type = a_drawn.Type();
  const Mesh* mesh = nullptr;
  if (&type == &MeshDrawn::StaticType()) {
    mesh = static_cast<const MeshDrawn&>(a_drawn).Model();
    if (!mesh) return;
  } else if (&type == &SkinnedDrawn::StaticType()) {
    mesh = static_cast<const SkinnedDrawn&>(a_drawn).Model().Get();
    if (!mesh) return;
  }

  const Material* material = a_drawn.SharedMaterial().Get();
  auto known = m_surfaces.find(material);
  if (known == m_surfaces.end()) known = m_surfaces.emplace(material, SurfaceOf(material)).first;
  item.surface = known->second;
  if (!material && !mesh) {
    item.surface.shader = &type == &Particles::StaticType() ? Shader::Particles : Shader::Line;
    item.surface.queue = 3000;
  }
  const Overrides& overrides = a_drawn.OverridesToDraw();
  if (!overrides.Empty()) Apply(overrides, item.surface);

  item.drawn = &a_drawn;
  item.layer = a_drawn.Owner().Layer();
  item.sortingLayer = a_drawn.SortingLayer() == "Default" ? 0 : Layers::SortingPlace(a_drawn.SortingLayer());
  item.topOnScreen = TopOnScreen(a_drawn.Owner());
  item.box = a_drawn.Box();
  if (mesh) {
    const Matrix4x4& place = a_drawn.Owner().LocalToWorld();
    item.mesh = &m_meshes.Find(*mesh);
    item.mirrored = IsMirrored(place);
    SetRows(place, item.surface.values.rows);
    item.skinned = item.mesh->hasBones && &type == &SkinnedDrawn::StaticType();
    if (item.skinned) AddBones(static_cast<const SkinnedDrawn&>(a_drawn), item);
    const uint64_t texture = item.surface.texture ? item.surface.texture->Id() & 0x3FFFFFF : 0;
    item.casts = a_drawn.castsShadows && item.surface.shader == Shader::Lit && IsSolid(item.surface.queue) &&
                 item.topOnScreen == 0;
    item.group = static_cast<uint64_t>(item.surface.shader) << 55 | uint64_t{item.casts} << 62 |
                 uint64_t{item.skinned} << 54 | uint64_t{item.mirrored} << 53 | texture << 27 |
                 (item.mesh->number & 0x7FFFFFF);
  } else {
    SetRows(Matrix4x4(), item.surface.values.rows);
    const uint32_t alike = overrides.Empty() && material ? material->Id() : a_drawn.Id();
    item.group = uint64_t{1} << 63 | alike;
  }
  m_items.push_back(item);
}

void WorldPainter::AddBones(const SkinnedDrawn& a_skinned, Item& a_item) {
  // The bone matrices map directly to world space.
  const std::vector<Ref<SceneObject>>& bones = a_skinned.Bones();
  const std::vector<Matrix4x4>& bindPoses = a_skinned.Model()->BindPoses();
  a_item.surface.values.firstBone = static_cast<float>(m_bones.size() / 3);
  Vector4 rows[3];
  for (size_t i = 0; i < bindPoses.size(); ++i) {
    const bool isThere = i < bones.size() && bones[i];
    SetRows(isThere ? bones[i]->LocalToWorld() * bindPoses[i] : a_skinned.Owner().LocalToWorld(), rows);
    m_bones.insert(m_bones.end(), std::begin(rows), std::end(rows));
  }
  SetRows(Matrix4x4(), a_item.surface.values.rows);
}

void WorldPainter::Draw(const WorldView& a_view, Part a_part) {
  Select(a_view, a_part);
  if (m_seen.empty()) return;
  Sort();

  m_batches.clear();
  m_instances.clear();
  m_stream.clear();
  m_streamIndices.clear();
  MakeBatches();
  for (Batch& batch : m_batches) {
    if (batch.item->mesh) continue;
    const size_t first = m_streamIndices.size();
    for (int i = 0; i < batch.count; ++i) AddStream(*m_seen[static_cast<size_t>(batch.first + i)], a_view);
    batch.streamFirst = static_cast<int>(first);
    batch.streamCount = static_cast<int>(m_streamIndices.size() - first);
  }

  glActiveTexture(GL_TEXTURE0 + ShaderPrograms::c_instances);
  m_instanceBuffer.Fill(m_instances);
  glActiveTexture(GL_TEXTURE0 + ShaderPrograms::c_picture);
  if (!m_stream.empty()) {
    glBindVertexArray(m_streamArrays.Get());
    Upload(GL_ARRAY_BUFFER, m_streamVertices, m_stream, GL_STREAM_DRAW);
    WorldVertex::Describe();
    Upload(GL_ELEMENT_ARRAY_BUFFER, m_streamElements, m_streamIndices, GL_STREAM_DRAW);
  }

  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LEQUAL);
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  // Haze applies only to the world itself, not to models on screens or in camera pictures.
  m_isHazy = a_view.camera && !a_view.camera->Target();
  // Such models are lit from behind the viewer, since the world's sun might leave their front dark.
  m_light = m_isHazy ? SunAlong() : a_view.turn * Vector3(0.4f, -0.5f, 0.77f);
  bool isShaded = a_view.models != nullptr || a_part == Part::ScreenEffects;
  for (const Batch& batch : m_batches) {
    if (!isShaded && !IsSolid(batch.item->surface.queue)) {
      DrawShadows(a_view.toView);
      isShaded = true;
    }
    DrawBatch(batch, a_view.toView);
  }
  if (!isShaded) DrawShadows(a_view.toView);
  glDepthMask(GL_TRUE);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
}

void WorldPainter::Select(const WorldView& a_view, Part a_part) {
  m_seen.clear();
  const Frustum frustum(a_view.toView);
  const Vector3 ahead = a_view.turn * Vector3::Forward;
  for (Item& item : m_items) {
    const bool isMeant = a_view.models ? std::ranges::find(*a_view.models, item.topOnScreen) != a_view.models->end()
                                       : item.topOnScreen == 0 && a_view.camera->Sees(item.layer);
    if (!isMeant) continue;
    const bool isEffect = a_view.camera && item.sortingLayer > 0 && !IsSolid(item.surface.queue);
    if (isEffect != (a_part == Part::ScreenEffects)) continue;
    if (item.surface.shader != Shader::Sky && !frustum.Sees(item.box)) continue;
    item.distance = Dot(item.box.center - a_view.eye, ahead);
    m_seen.push_back(&item);
  }
}

void WorldPainter::Sort() {
  // Opaque objects are sorted into groups that can be drawn together, all others from back to front.
  const auto blended =
      std::partition(m_seen.begin(), m_seen.end(), [](const Item* a_item) { return IsSolid(a_item->surface.queue); });
  std::sort(m_seen.begin(), blended, [](const Item* a, const Item* b) {
    return std::tie(a->surface.queue, a->group) < std::tie(b->surface.queue, b->group);
  });
  std::sort(blended, m_seen.end(), [](const Item* a, const Item* b) {
    const int orderA = a->drawn->SortingOrder();
    const int orderB = b->drawn->SortingOrder();
    const uint32_t ageA = a->drawn->Id();
    const uint32_t ageB = b->drawn->Id();
    return std::tie(a->surface.queue, a->sortingLayer, orderA, b->distance, ageA) <
           std::tie(b->surface.queue, b->sortingLayer, orderB, a->distance, ageB);
  });
}

void WorldPainter::MakeBatches() {
  for (size_t i = 0; i < m_seen.size(); ++i) {
    const Item& item = *m_seen[i];
    const Item* before = m_batches.empty() ? nullptr : m_batches.back().item;
    if (!before || before->group != item.group || before->surface.queue != item.surface.queue) {
      m_batches.push_back({&item, static_cast<int>(i), 0, item.distance});
    }
    Batch& batch = m_batches.back();
    ++batch.count;
    batch.nearest = std::min(batch.nearest, item.distance);
    m_instances.push_back(item.surface.values);
  }
  const auto blended =
      std::ranges::find_if(m_batches, [](const Batch& a_batch) { return !IsSolid(a_batch.item->surface.queue); });
  std::sort(m_batches.begin(), blended, [](const Batch& a, const Batch& b) {
    return std::tie(a.item->surface.queue, a.nearest, a.first) < std::tie(b.item->surface.queue, b.nearest, b.first);
  });
}

// Draws the shadows on the ground. The stencil buffer ensures that overlapping shadows darken each pixel only once.
void WorldPainter::DrawShadows(const Matrix4x4& a_viewProjection) {
  const Vector3 along = SunAlong();
  if (along.y > -0.1f) return;
  glEnable(GL_BLEND);
  glDepthMask(GL_FALSE);
  glDisable(GL_CULL_FACE);
  glEnable(GL_STENCIL_TEST);
  glStencilFunc(GL_EQUAL, 0, 0xFF);
  glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
  for (const Batch& batch : m_batches) {
    const Item& item = *batch.item;
    if (!item.casts || item.mesh->indexCount == 0) continue;
    WorldProgram& world = m_programs.World(Shader::Shadow, true, item.skinned);
    world.program.Use();
    glUniformMatrix4fv(world.viewProjection, 1, GL_FALSE, a_viewProjection.elements.data());
    glUniform1i(world.first, batch.first);
    glUniform3f(world.sun, along.x, along.y, along.z);
    glBindVertexArray(item.mesh->arrays.Get());
    glDrawElementsInstanced(GL_TRIANGLES, item.mesh->indexCount, GL_UNSIGNED_INT, nullptr, batch.count);
    ++m_drawCalls;
  }
  glDisable(GL_STENCIL_TEST);
}

void WorldPainter::DrawBatch(const Batch& a_batch, const Matrix4x4& a_viewProjection) {
  const Item& item = *a_batch.item;
  if (item.mesh ? item.mesh->indexCount == 0 : a_batch.streamCount == 0) return;
  const bool solid = IsSolid(item.surface.queue);
  WorldProgram& world = m_programs.World(item.surface.shader, solid, item.skinned);
  world.program.Use();
  glUniformMatrix4fv(world.viewProjection, 1, GL_FALSE, a_viewProjection.elements.data());
  glUniform1i(world.first, a_batch.first);
  if (world.sun >= 0) {
    const Light* sun = Light::Sun();
    const Color color = sun ? sun->color : Color::White;
    glUniform3f(world.sun, m_light.x, m_light.y, m_light.z);
    glUniform3f(world.sunColor, color.r, color.g, color.b);
    Haze haze = sun ? sun->haze : Haze();
    if (!m_isHazy) haze.color.a = 0;
    glUniform4f(world.haze, haze.color.r, haze.color.g, haze.color.b, haze.color.a);
    glUniform2f(world.hazeRange, haze.start, haze.end);
  }
  m_textures.Bind(item.surface.texture);

  (solid ? glDisable : glEnable)(GL_BLEND);
  glDepthMask(solid);
  if (item.mesh) {
    glEnable(GL_CULL_FACE);
    glFrontFace(item.mirrored ? GL_CCW : GL_CW);
    glBindVertexArray(item.mesh->arrays.Get());
    glDrawElementsInstanced(GL_TRIANGLES, item.mesh->indexCount, GL_UNSIGNED_INT, nullptr, a_batch.count);
  } else {
    glDisable(GL_CULL_FACE);
    glBindVertexArray(m_streamArrays.Get());
    glDrawElements(GL_TRIANGLES, a_batch.streamCount, GL_UNSIGNED_INT,
                   Offset(static_cast<size_t>(a_batch.streamFirst) * sizeof(uint32_t)));
  }
  ++m_drawCalls;
}

void WorldPainter::AddStream(const Item& a_item, const WorldView& a_view) {
  if (const auto* line = dynamic_cast<const LineDrawn*>(a_item.drawn)) AddLine(*line, a_view.eye);
  if (const auto* particles = dynamic_cast<const Particles*>(a_item.drawn)) AddParticles(*particles, a_view.turn);
}

void WorldPainter::AddQuad(uint32_t a_first) {
  for (uint32_t corner : {0u, 1u, 2u, 2u, 1u, 3u}) m_streamIndices.push_back(a_first + corner);
}

void WorldPainter::AddLine(const LineDrawn& a_line, Vector3 a_eye) {
  const std::vector<Vector3>& points = a_line.Points();
  if (points.size() < 2) return;
  float length = 0;
  for (size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
  float passed = 0;
  for (size_t i = 0; i < points.size(); ++i) {
    if (i > 0) passed += Distance(points[i - 1], points[i]);
    const float share = length > 0 ? passed / length : 0;
    // At a bend, the mean direction of both segments.
    const Vector3 along = points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0];
    // Half of the line's width, perpendicular to the line as seen from the camera.
    const Vector3 across =
        Cross(along, a_eye - points[i]).Normalized() * (LerpUnclamped(a_line.startWidth, a_line.endWidth, share) / 2);
    const Color32 color(a_line.colors.At(share));
    const uint32_t first = static_cast<uint32_t>(m_stream.size());
    m_stream.push_back({points[i] - across, {}, {share, 0}, color});
    m_stream.push_back({points[i] + across, {}, {share, 1}, color});
    if (i + 1 < points.size()) AddQuad(first);
  }
}

void WorldPainter::AddParticles(const Particles& a_particles, Quaternion a_turn) {
  const float scale = a_particles.Owner().WorldScale().x / 2;
  for (const Particles::Particle& particle : a_particles.Living()) {
    const float size = a_particles.SizeOf(particle) * scale;
    const Quaternion turn = a_turn * Quaternion::FromAxis(Vector3::Forward, particle.turn);
    const Vector3 right = turn * Vector3::Right * size;
    const Vector3 up = turn * Vector3::Up * size;
    const Vector3 at = a_particles.PlaceOf(particle);
    const Color32 color(a_particles.colorOverLife.At(particle.age / particle.life));
    AddQuad(static_cast<uint32_t>(m_stream.size()));
    m_stream.push_back({at - right - up, {}, {0, 0}, color});
    m_stream.push_back({at - right + up, {}, {0, 1}, color});
    m_stream.push_back({at + right - up, {}, {1, 0}, color});
    m_stream.push_back({at + right + up, {}, {1, 1}, color});
  }
}

}  // namespace qorv
