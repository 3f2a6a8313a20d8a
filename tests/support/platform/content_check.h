#pragma once

#include <string>

// Makes, for every component class of this program but those of single tests, the object that
// scenes get when nobody has drawn one. Says which references would stay empty since what they
// refer to isn't registered or has no default class; empty when all is well.
std::string FindMissingClasses();
