#pragma once

#include <string>

// Returns a line for each class that automatic layouts need but can't create, because it isn't
// registered or has no default class. Tries all component classes of this program, except those of
// single tests.
std::string FindMissingClasses();
