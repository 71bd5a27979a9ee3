// The file format of trees and scenes:
//
//   { "id": 1344760248, "name": "Hint", "active": false, "tag": "Untagged", "layer": "UI",
//     "place": {"at": [0, 12, 0], "turn": [0, 90, 0], "scale": 1},
//     "rect":  {"anchors": [0, 0, 1, 1], "pivot": [0.5, 0.5], "at": [0, 0], "size": [-20, 64]},
//     "parts": [ {"type": "HintView", "m_title": "#Title/Label", "m_icon": "@Icons/hint"} ],
//     "children": [ {"name": "Title", "parts": [{"type": "Label", "text": "?"}]},
//                   {"use": "@Common/CloseButton", "name": "Close", "set": {"#Icon/Picture.color": [1, 0, 0, 1]}} ] }
//
// "anchors" are those of the lower left and the upper right corner. With two numbers, both are at the same point.
//
// "use" inserts a copy of another tree, and "set" changes fields in it. "children" can then map paths in the copy to
// lists of additional children, so that several screens can share one window frame:
//
//   { "use": "@Stock/Window", "set": {"#Title/Label.text": "Shop"}, "children": {"#Body": [ ... ], "#Foot": [ ... ]} }
//
// Components with "style" first get the fields in that `.style` file, then their own:
//
//   {"type": "Label", "style": "@Stock/Sentence", "text": "?"}
//
// A scene is a list of trees. Paths in a scene start above these trees: "#HUD/Bar". ContentReader.h describes the
// values of fields.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace qorv {

class Json;
struct ContentFile;

// Throw ContentError if the file is invalid. Objects that were already created are destroyed.
Ref<EngineObject> ReadTreeFile(const ContentFile& a_file);
Ref<SceneObject> ReadTree(const Json& a_json, const std::string& a_name);
std::vector<Ref<SceneObject>> ReadSceneFile(const ContentFile& a_file);

}  // namespace qorv
