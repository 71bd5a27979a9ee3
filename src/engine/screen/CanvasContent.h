// Everything that a root canvas shows, in drawing order. Used for drawing and for hit tests. After a change, the lists
// are rebuilt when they are next used.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "engine/screen/ScreenDrawing.h"

namespace qorv {

class SceneObject;
class Visual;

class CanvasContent {
 public:
  explicit CanvasContent(Canvas& a_root) : m_root(a_root) {}

  // All shown canvases, including nested ones.
  static const std::vector<Canvas*>& Canvases();
  static CanvasContent& Of(Canvas& a_root);

  // Appends the visuals at a display pixel to a_found, front to back. With a_first, appends only the frontmost one.
  static void HitAll(Vector2 a_pixel, std::vector<Visual*>& a_found, bool a_first = false);
  static const std::vector<const ScreenDrawing*>& DrawAll();

  struct Entry {
    Visual* visual;
    Matrix4x4 toCanvas;
    std::optional<Rect> clip;  // in canvas space
    float opacity;             // of the groups above; does not include the visual's own opacity

    const Texture* DrawnTexture() const;
  };
  // Returns all visuals on the display with their root canvas, back to front.
  static std::vector<std::pair<const Canvas*, Entry>> AllEntries();

  void Collect();

 private:
  struct Hit {
    Rect box;  // in canvas space, clipped to the masks
    size_t entry;
  };
  // The visuals of a canvas with its own drawing order. If there are models between its visuals, it is split into
  // several layers.
  struct Layer {
    int order = 0;
    uint32_t id = 0;    // of the canvas, or of the visual or model with which a further part starts
    size_t newest = 0;  // index of the layer to which new visuals are added
    std::vector<Entry> entries;
    std::vector<Hit> hits;
    ScreenDrawing drawing;
    bool isDrawingOld = true;
    uint32_t letterOrder = 0;
    bool hasScaledLetters = false;  // some letters were rendered for another scale
    uint64_t drawnIn = 0;           // frame
  };
  struct Ordered {
    CanvasContent* content;
    Layer* layer;
    bool isOverlaid;
    float nearness;  // only for canvases in the world
    int sequence;
  };
  // The properties that an object passes on to its children.
  struct State {
    Matrix4x4 toCanvas;
    size_t layer = 0;
    float opacity = 1;
    bool takesHits = true;
    bool isTested = true;  // the nearest canvas receives pointer events
    std::optional<Rect> clip;
  };

  void Add(const SceneObject& a_object, State a_state);
  void AddInner(const Canvas& a_canvas, State& a_state);
  size_t StartLayer(int a_order, uint32_t a_id);
  void AddVisual(Visual& a_visual, const State& a_state);
  void AddModels(const SceneObject& a_top, const State& a_state);
  bool IsOnDisplay() const;
  void HitLayer(const Layer& a_layer, Vector2 a_pixel, std::vector<Visual*>& a_found, bool a_first) const;
  void DrawLayer(Layer& a_layer);
  bool IsSeen(const Entry& a_entry) const;
  void DrawEntry(const Entry& a_entry, Layer& a_layer) const;
  static float LetterScale(Visual& a_visual, float a_scale, Layer& a_layer);
  static void Tint(ScreenDrawing& a_drawing, size_t a_first, Color a_tint);
  static void AddEffects(Visual& a_visual, float a_density, size_t a_count, ScreenDrawing& a_drawing);
  // The layers of all shown canvases, back to front.
  static const std::vector<Ordered>& AllLayers();

  Canvas& m_root;
  Matrix4x4 m_fromWorld;
  std::vector<Layer> m_layers;
  size_t m_layerCount = 0;  // the vector may contain more, which are reused later
};

}  // namespace qorv
