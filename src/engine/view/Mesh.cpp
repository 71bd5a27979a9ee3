#include "engine/view/Mesh.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "engine/content/ContentReader.h"
#include "engine/content/FileForm.h"
#include "engine/view/DroppedCopies.h"
#include "foundation/json/Json.h"
#include "foundation/json/JsonTokens.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(BoneWeights) {
  type.Namespace("Engine");
  QORV_FIELDS(bone, weight);
}
QORV_DESCRIBE_STRUCT(MeshData) {
  type.Namespace("Engine");
  QORV_FIELDS(vertices, uvs, triangles, colors, weights);
}

static float ReadNumber(JsonTokens& a_tokens) {
  const double number =
      a_tokens.Kind() == JsonToken::Integer ? static_cast<double>(a_tokens.Integer()) : a_tokens.Double();
  return static_cast<float>(number);
}

// Reads a list of rows such as [[0, 0, 0], [0, 1, 0], [1, 0, 0]]. Throws if a row has too few or too many numbers.
template <class Row, class... Number>
static void ReadRows(JsonTokens& a_tokens, std::vector<Row>& a_rows, Number Row::*... a_numbers) {
  const auto expect = [&](JsonToken a_kind) {
    if (!a_tokens.Next() || a_tokens.Kind() != a_kind) throw a_tokens.Fault("Not a plain mesh");
  };
  expect(JsonToken::StartArray);
  while (a_tokens.Next() && a_tokens.Kind() == JsonToken::StartArray) {
    Row& row = a_rows.emplace_back();
    ((a_tokens.Next(), row.*a_numbers = ReadNumber(a_tokens)), ...);
    expect(JsonToken::EndArray);
  }
  if (a_tokens.Kind() != JsonToken::EndArray) throw a_tokens.Fault("Not a plain mesh");
}

// A fast parser for meshes that consist only of lists of numbers, since these are more than half of all content.
// Returns std::nullopt for all other meshes and for invalid ones.
static std::optional<MeshData> ReadPlainMesh(const std::string& a_text) try {
  MeshData mesh;
  JsonTokens tokens(a_text);
  if (!tokens.Next() || tokens.Kind() != JsonToken::StartObject) return std::nullopt;
  while (tokens.Next() && tokens.Kind() == JsonToken::Name) {
    if (tokens.Name() == "vertices" && mesh.vertices.empty()) {
      ReadRows(tokens, mesh.vertices, &Vector3::x, &Vector3::y, &Vector3::z);
    } else if (tokens.Name() == "uvs" && mesh.uvs.empty()) {
      ReadRows(tokens, mesh.uvs, &Vector2::x, &Vector2::y);
    } else if (tokens.Name() == "colors" && mesh.colors.empty()) {
      ReadRows(tokens, mesh.colors, &Color::r, &Color::g, &Color::b, &Color::a);
    } else if (tokens.Name() == "triangles" && mesh.triangles.empty()) {
      tokens.Next();
      if (tokens.Kind() != JsonToken::StartArray) return std::nullopt;
      while (tokens.Next() && tokens.Kind() == JsonToken::Integer) {
        if (tokens.Integer() < 0 || tokens.Integer() > UINT32_MAX) return std::nullopt;
        mesh.triangles.push_back(static_cast<uint32_t>(tokens.Integer()));
      }
      if (tokens.Kind() != JsonToken::EndArray) return std::nullopt;
    } else {
      return std::nullopt;
    }
  }
  return tokens.Next() ? std::nullopt : std::optional(std::move(mesh));
} catch (const JsonError&) {
  return std::nullopt;
}

static Ref<Mesh> MakeMesh(MeshData a_data) {
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices(std::move(a_data.vertices));
  mesh->SetUvs(std::move(a_data.uvs));
  mesh->SetTriangles(std::move(a_data.triangles));
  mesh->SetColors(std::move(a_data.colors));
  return mesh;
}

// The content of a `.mesh` file: {"vertices": [[0, 0, 0], [0, 1, 0], [1, 0, 0]], "uvs": [[0, 0], [0, 1], [1, 0]],
// "triangles": [0, 1, 2]}
static Ref<EngineObject> ReadMesh(const ContentFile& a_file) {
  if (std::optional<MeshData> plain = ReadPlainMesh(a_file.bytes)) return MakeMesh(std::move(*plain));
  const Json json = ContentReader::Parse(a_file);
  MeshData read;
  ContentReader reader;
  reader.ReadFields(json, TypeOf<MeshData>(), &read, {"id", "bindPoses"});
  std::vector<Matrix4x4> bindPoses;
  if (const Json* poses = json.Find("bindPoses")) reader.Read(*poses, TypeOf<std::vector<Matrix4x4>>(), &bindPoses);
  std::vector<BoneWeights> weights = std::move(read.weights);
  Ref<Mesh> mesh = MakeMesh(std::move(read));
  mesh->SetBones(std::move(weights), std::move(bindPoses));
  return mesh;
}

QORV_DESCRIBE(Mesh) {
  type.Namespace("Engine");
  type.With(New<FileForm>(".mesh", &ReadMesh));
}

const MeshData& Mesh::Readable() const {
  if (!m_readable) throw std::logic_error("The data of " + ToString() + " was freed by DropCopy");
  return m_data;
}

MeshData& Mesh::Written() {
  Readable();
  ++m_change;
  return m_data;
}

Ref<Mesh> Mesh::Copy() const {
  Ref<Mesh> copy = New<Mesh>();
  copy->SetName(Name());
  copy->m_data = Readable();
  copy->m_bindPoses = m_bindPoses;
  copy->m_box = m_box;
  copy->m_vertexCount = m_vertexCount;
  return copy;
}

std::vector<Color> Mesh::Colors() const {
  const MeshData& data = Readable();
  if (data.colors32.empty()) return data.colors;
  return {data.colors32.begin(), data.colors32.end()};
}

void Mesh::SetVertices(std::vector<Vector3> a_vertices) {
  MeshData& data = Written();
  data.vertices = std::move(a_vertices);
  m_vertexCount = static_cast<int>(data.vertices.size());
  if (data.vertices.empty()) {
    m_box = Bounds();
    return;
  }
  Vector3 low = data.vertices.front();
  Vector3 high = low;
  for (Vector3 v : data.vertices) {
    low = {std::min(low.x, v.x), std::min(low.y, v.y), std::min(low.z, v.z)};
    high = {std::max(high.x, v.x), std::max(high.y, v.y), std::max(high.z, v.z)};
  }
  m_box = Bounds::FromCorners(low, high);
}

void Mesh::SetUvs(std::vector<Vector2> a_uvs) {
  Written().uvs = std::move(a_uvs);
}

void Mesh::SetTriangles(std::vector<uint32_t> a_triangles) {
  if (a_triangles.size() % 3 != 0) throw std::invalid_argument("Triangles have three vertices each");
  for (uint32_t vertex : a_triangles) {
    if (vertex >= static_cast<uint32_t>(m_vertexCount)) {
      throw IndexOutOfRange(ToString() + " has no vertex " + std::to_string(vertex));
    }
  }
  Written().triangles = std::move(a_triangles);
}

void Mesh::SetColors(std::vector<Color> a_colors) {
  MeshData& data = Written();
  data.colors = std::move(a_colors);
  data.colors32.clear();
}
void Mesh::SetColors32(std::vector<Color32> a_colors) {
  MeshData& data = Written();
  data.colors32 = std::move(a_colors);
  data.colors.clear();
}

void Mesh::SetBones(std::vector<BoneWeights> a_weights, std::vector<Matrix4x4> a_bindPoses) {
  MeshData& data = Written();
  data.weights = std::move(a_weights);
  m_bindPoses = std::move(a_bindPoses);
}

void Mesh::Clear() {
  Written() = MeshData();
  m_bindPoses.clear();
  m_box = Bounds();
  m_vertexCount = 0;
}

void Mesh::DropCopy() {
  if (!m_readable) return;
  m_readable = false;
  DroppedCopies::Add(this);
}

void Mesh::FreeCopy() {
  if (!m_readable) m_data = MeshData();
}

}  // namespace qorv
