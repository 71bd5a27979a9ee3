// Setters for controls that may be null or destroyed; they do nothing then.
#pragma once

#include <string>

#include "foundation/Ref.h"

namespace qorv {

struct Color;
class Component;
class Control;
class Label;
class Material;
class Picture;
class Shadow;
class Sprite;
class Texture;
class TexturePicture;
class Toggle;
class Visual;

struct Graphic_Extension {
  static void SetColor(const Ref<Visual>& a_graphic, Color a_color);
  // Does nothing if a_material is null.
  static void SetMaterial(const Ref<Visual>& a_graphic, const Ref<Material>& a_material);
};
struct Shadow_Extension {
  static void SetEffectColor(const Ref<Shadow>& a_shadow, Color a_color);
};
struct Image_Extension {
  static void SetImage(const Ref<Picture>& a_image, const Ref<Sprite>& a_sprite);
};
struct RawImage_Extension {
  static void SetTexture(const Ref<TexturePicture>& a_image, const Ref<Texture>& a_texture);
};
struct Text_Extension {
  static void SetText(const Ref<Label>& a_label, std::string a_text);
};

// The following setters do nothing if the value does not change.
struct Toggle_Extension {
  static void SetIsOn(const Ref<Toggle>& a_toggle, bool a_isOn);
};
struct Selectable_Extension {
  static void SetInteractive(const Ref<Control>& a_control, bool a_interactive);
};
struct Behaviour_Extension {
  static void SetEnabled(const Ref<Component>& a_component, bool a_enabled);
};

}  // namespace qorv
