// What was destroyed keeps its fields for late callbacks, but two destroyed things that refer to each other would keep
// each other's memory for ever. Their references read as none already, so the scene takes them out.
#pragma once

namespace qorv {

class Object;

// Empties the object's described fields, lists and maps of references to what was destroyed.
void DropEndedReferences(Object& a_object);

}  // namespace qorv
