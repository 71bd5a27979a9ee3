/*
 * Tests each reference before forwarding a value to the control, so callers need no check of their
 * own. Colours, materials, sprites, textures and texts are written every time, while the toggle,
 * interactive and enabled states are first compared with the present value.
 */
#include "platform/scene/Control_Extensions.h"

#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Toggle.h"

namespace qorv {

void Graphic_Extension::SetColor(const Ref<Visual>& a_graphic, Color a_color) {
  if (a_graphic) a_graphic->SetColor(a_color);
}
void Graphic_Extension::SetMaterial(const Ref<Visual>& a_graphic, const Ref<Material>& a_material) {
  if (a_graphic && a_material) a_graphic->SetMaterial(a_material);
}
void Shadow_Extension::SetEffectColor(const Ref<Shadow>& a_shadow, Color a_color) {
  if (a_shadow) a_shadow->SetColor(a_color);
}
void Image_Extension::SetImage(const Ref<Picture>& a_image, const Ref<Sprite>& a_sprite) {
  // Unlike a null material above, a null sprite is passed on to the picture.
  if (a_image) a_image->SetSprite(a_sprite);
}
void RawImage_Extension::SetTexture(const Ref<TexturePicture>& a_image, const Ref<Texture>& a_texture) {
  if (a_image) a_image->SetTexture(a_texture);
}
void Text_Extension::SetText(const Ref<Label>& a_label, std::string a_text) {
  if (a_label) a_label->SetText(std::move(a_text));
}

void Toggle_Extension::SetIsOn(const Ref<Toggle>& a_toggle, bool a_isOn) {
  // Setting a toggle to the state it already has never reaches SetOn, so nothing that SetOn sets
  // off is repeated.
  if (a_toggle && a_toggle->On() != a_isOn) a_toggle->SetOn(a_isOn);
}
void Selectable_Extension::SetInteractive(const Ref<Control>& a_control, bool a_interactive) {
  if (a_control && a_control->Interactive() != a_interactive) a_control->SetInteractive(a_interactive);
}
void Behaviour_Extension::SetEnabled(const Ref<Component>& a_component, bool a_enabled) {
  if (a_component && a_component->Enabled() != a_enabled) a_component->SetEnabled(a_enabled);
}

}  // namespace qorv
