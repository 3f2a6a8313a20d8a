/*
 * Registers the class with the platform; its behaviour comes entirely from its base.
 */
#include "framework/core/engine/empty_graphics.h"

#include "platform/fields/class_info.h"

namespace Ostrel::Vantic {
namespace {

const Platform::Registered<EmptyGraphics> registered;

}  // namespace
}  // namespace Ostrel::Vantic
