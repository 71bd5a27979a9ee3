#include "engine/screen/Picture.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/view/Material.h"
#include "foundation/types/Describe.h"

namespace qorv {

namespace {

const Ref<Material>& SharedMaterial() {
  static const Ref<Material> material = New<Material>("Picture");
  return material;
}

// A rectangle on the screen and the part of the texture that it shows.
struct Piece {
  Rect at;
  Rect uv;
};

// A line between two parts of a picture with borders. All values are shares of the whole: the position on the screen,
// the end of the part before it in the texture, and the start of the part after it.
struct Edge {
  float at;
  float before;
  float after;
};

// Returns the part of a piece between two corners, given as shares.
Piece Cut(const Piece& a_piece, Vector2 a_min, Vector2 a_max) {
  auto cut = [&](const Rect& a_rect) {
    return Rect{a_rect.x + a_rect.width * a_min.x, a_rect.y + a_rect.height * a_min.y,
                a_rect.width * (a_max.x - a_min.x), a_rect.height * (a_max.y - a_min.y)};
  };
  return {cut(a_piece.at), cut(a_piece.uv)};
}

Vector2 At(const Rect& a_rect, Vector2 a_share) {
  return {a_rect.x + a_rect.width * a_share.x, a_rect.y + a_rect.height * a_share.y};
}

// Returns the point on the edge of the unit square in the given direction from the centre. 0 turns is up, a quarter
// turn to the right.
Vector2 EdgePoint(float a_turns) {
  const float angle = a_turns * 2 * std::numbers::pi_v<float>;
  const Vector2 direction(std::sin(angle), std::cos(angle));
  const float reach = 0.5f / std::max(std::abs(direction.x), std::abs(direction.y));
  return Vector2(0.5f, 0.5f) + direction * reach;
}

}  // namespace

QORV_DESCRIBE_ENUM(PictureFill) {
  type.Namespace("Engine");
  QORV_MEMBERS(PictureFill, Whole, FromLeft, FromRight, FromBottom, FromTop, Round);
}

QORV_DESCRIBE(Picture) {
  type.Namespace("Engine");
  type.Add("sprite", &Self::m_sprite).Then<&ScreenPart::FieldWasWritten>();
  type.Add("fillAmount", &Self::m_fillAmount).Then<&ScreenPart::FieldWasWritten>();
  type.Add("fill", &Self::m_fill).Then<&ScreenPart::FieldWasWritten>();
}

void Picture::SetSprite(Ref<Sprite> a_sprite) {
  if (m_sprite == a_sprite && m_sprite.Identity() == a_sprite.Identity()) return;
  m_sprite = std::move(a_sprite);
  MarkLayout();
  MarkMesh();
}

void Picture::SetOverlay(Ref<Sprite> a_sprite) {
  if (m_overlay == a_sprite) return;
  m_overlay = std::move(a_sprite);
  MarkMesh();
}

void Picture::SetFillAmount(float a_amount) {
  if (m_fillAmount == a_amount) return;
  m_fillAmount = a_amount;
  MarkMesh();
}

void Picture::SetFill(PictureFill a_fill) {
  if (m_fill == a_fill) return;
  m_fill = a_fill;
  MarkMesh();
}

RequiredSize Picture::MeasureWidth() {
  if (!m_sprite) return {};
  const Vector4 margin = m_sprite->Margin();
  return {.preferred = (m_sprite->Part().width - margin.x - margin.z) / m_sprite->Density()};
}

RequiredSize Picture::MeasureHeight() {
  if (!m_sprite) return {};
  const Vector4 margin = m_sprite->Margin();
  return {.preferred = (m_sprite->Part().height - margin.y - margin.w) / m_sprite->Density()};
}

const Ref<Material>& Picture::DefaultMaterial() const {
  return SharedMaterial();
}

const Texture* Picture::DrawnTexture() const {
  return Shown() ? Shown()->Picture().Get() : nullptr;
}

void Picture::BuildMesh(std::vector<ScreenVertex>& a_vertices) {
  Piece whole{Place().Area(), {0, 0, 1, 1}};
  Vector4 border;  // left, bottom, right, top
  float unitsPerPixel = 1;
  const Sprite* sprite = Shown().Get();
  if (const Texture* texture = DrawnTexture()) {
    const Rect part = sprite->Part();
    const auto width = static_cast<float>(texture->Width());
    const auto height = static_cast<float>(texture->Height());
    whole.uv = {part.x / width, part.y / height, part.width / width, part.height / height};
    border = sprite->Border();
    unitsPerPixel = 1 / sprite->Density();
    const Vector4 margin = sprite->Margin() * unitsPerPixel;
    whole.at =
        Rect::FromCorners(whole.at.Min() - Vector2(margin.x, margin.y), whole.at.Max() + Vector2(margin.z, margin.w));
  }
  const float amount = m_fillAmount > 0 ? std::min(m_fillAmount, 1.0f) : 0;

  if (m_fill == PictureFill::Round && amount < 1) {
    AddRound(a_vertices, whole.at, whole.uv, amount);
    return;
  }
  // The visible part after applying the fill, as shares of the whole.
  Vector2 min;
  Vector2 max = Vector2::One;
  if (m_fill == PictureFill::FromLeft) max.x = amount;
  if (m_fill == PictureFill::FromRight) min.x = 1 - amount;
  if (m_fill == PictureFill::FromBottom) max.y = amount;
  if (m_fill == PictureFill::FromTop) min.y = 1 - amount;
  if (min.x >= max.x || min.y >= max.y) return;

  // The positions of the borders on the screen and in the texture. If they do not fit, all borders are scaled down
  // evenly, so that round corners remain round. The part between them is stretched if there is enough space. Otherwise
  // it is cropped instead of compressed.
  const Rect part = sprite ? sprite->Part() : Rect();
  const float room = std::min(whole.at.width / std::max(border.x + border.z, 1e-6f),
                              whole.at.height / std::max(border.y + border.w, 1e-6f));
  const float scale = std::clamp(room, 0.0f, unitsPerPixel);
  auto edges = [&](float a_before, float a_after, float a_pixels, float a_size) {
    const float size = std::max(a_size, 1e-6f);
    const float pixels = std::max(a_pixels, 1e-6f);
    const float between = a_pixels - a_before - a_after;
    const float shown = a_before + a_after > 0 && scale > 0
                            ? std::min(between, (size - (a_before + a_after) * scale) / scale)
                            : between;
    return std::array<Edge, 4>{Edge{0, 0, 0},
                               {a_before * scale / size, a_before / pixels, a_before / pixels},
                               {1 - a_after * scale / size, (a_before + shown) / pixels, 1 - a_after / pixels},
                               {1, 1, 1}};
  };
  const auto columns = edges(border.x, border.z, part.width, whole.at.width);
  const auto rows = edges(border.y, border.w, part.height, whole.at.height);
  for (size_t row = 0; row < 3; ++row) {
    for (size_t column = 0; column < 3; ++column) {
      const Vector2 low(columns[column].at, rows[row].at);
      const Vector2 high(columns[column + 1].at, rows[row + 1].at);
      if (high.x <= low.x || high.y <= low.y) continue;
      const Piece piece{
          Cut(whole, low, high).at,
          Cut(whole, {columns[column].after, rows[row].after}, {columns[column + 1].before, rows[row + 1].before}).uv};
      auto inside = [](float a_at, float a_low, float a_high) {
        return std::clamp((a_at - a_low) / (a_high - a_low), 0.0f, 1.0f);
      };
      const Vector2 from(inside(min.x, low.x, high.x), inside(min.y, low.y, high.y));
      const Vector2 to(inside(max.x, low.x, high.x), inside(max.y, low.y, high.y));
      if (to.x <= from.x || to.y <= from.y) continue;
      const Piece shown = Cut(piece, from, to);
      AddPiece(a_vertices, shown.at, shown.uv, GetColor());
    }
  }
}

void Picture::AddRound(std::vector<ScreenVertex>& a_vertices, const Rect& a_at, const Rect& a_uv,
                       float a_amount) const {
  // Adds a triangle per eighth of a turn, so that the corners of the square are always corners of a triangle.
  for (float turns = 0; turns < a_amount; turns += 0.125f) {
    const Vector2 corners[] = {{0.5f, 0.5f}, EdgePoint(turns), EdgePoint(std::min(turns + 0.125f, a_amount))};
    const size_t first = a_vertices.size();
    AddPiece(a_vertices, a_at, a_uv, GetColor());
    for (size_t i = 0; i < 4; ++i) {
      const Vector2 corner = corners[std::min(i, size_t{2})];
      a_vertices[first + i].at = Vector3(At(a_at, corner));
      a_vertices[first + i].uv = At(a_uv, corner);
    }
  }
}

QORV_DESCRIBE(TexturePicture) {
  type.Namespace("Engine");
  type.Add("texture", &Self::m_texture).Then<&ScreenPart::FieldWasWritten>();
}

void TexturePicture::SetTexture(Ref<Texture> a_texture) {
  if (m_texture == a_texture && m_texture.Identity() == a_texture.Identity()) return;
  m_texture = std::move(a_texture);
  MarkMesh();
}

const Ref<Material>& TexturePicture::DefaultMaterial() const {
  return SharedMaterial();
}

void TexturePicture::BuildMesh(std::vector<ScreenVertex>& a_vertices) {
  AddPiece(a_vertices, Place().Area(), {0, 0, 1, 1}, GetColor());
}

}  // namespace qorv
