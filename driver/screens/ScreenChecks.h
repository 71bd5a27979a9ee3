// Automatic checks of the layout and texts of screens.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qorv {

class SceneObject;

// Returns a checksum of the position, colours and texts of everything visible. Endless rotations do not count.
uint64_t ScreenChecksum();
// Returns true while any animator plays a clip that ends, because its end may trigger callbacks.
bool IsAnimationPlaying();

// Removes the suffix of cloned objects: "List/Row" for "List/Row(Clone)".
std::string WithoutCloneSuffixes(std::string a_path);
// Returns the names of the open screens, such as "ArsenalUI".
std::vector<std::string> OpenScreenNames();

// Returns texts that are cut off, buttons that are too low for a finger, and content too close to the display's edge.
std::vector<std::string> FindLayoutFaults(SceneObject& a_screen);

// Makes all texts half as long again, as in other languages. Numbers stay unchanged.
void LengthenTexts(SceneObject& a_screen);

}  // namespace qorv
