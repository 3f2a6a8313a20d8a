#pragma once

#include <string>

// Creates an object without a layout for each component class of this program, except for the
// classes of single tests. Returns a line for each reference that would stay empty, because its
// class isn't registered or has no default class. Empty if there is none.
std::string FindMissingClasses();
