// Finds out whether the player can see the buttons and the name plate of a selected building.
#pragma once

namespace qorv {

class SceneObject;

// True if the row of buttons in the middle of a_panel is not completely within a_screen, behind one of its buttons, or
// behind a_cover, which may be null. False if there are no buttons, as for most buildings at town level 1.
bool AreButtonsHidden(const SceneObject& a_panel, const SceneObject& a_screen, const SceneObject* a_cover = nullptr);
// True if a visible button of a_screen overlaps the object.
bool IsBehindButtons(const SceneObject& a_object, const SceneObject& a_screen);
// True if the row of buttons in the middle of a_panel covers more than the edge of the object.
bool AreButtonsOver(const SceneObject& a_panel, const SceneObject& a_object);

}  // namespace qorv
