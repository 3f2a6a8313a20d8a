/*
 * Finds the graphics under a point of the screen and sorts them from front to back. Candidates are
 * kept in a flat list, and each graphic stores its index there, with a negative one for none.
 * Cast() tests the rectangle first, then the graphic itself, and only then walks up the ancestors
 * in PointerAccessTo() to look at canvases, masks and groups. ObstacleTo() makes these tests for a
 * single graphic and returns the first reason that rules it out.
 */
#include "platform/ui/ray_casts.h"

#include <algorithm>

#include "platform/math/point_in_spaces.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "platform/ui/mask.h"

namespace Platform {
namespace {

const Registered<RectMask> registered;

template <class T>
const T* AtWork(const GameObject& object) {
  const T* const component = object.Get<T>();
  return component && component->IsEnabled() && !component->IsDestroyed() ? component : nullptr;
}

// The canvas and the ray caster of a graphic, and the reason if the pointer can't hit it.
struct PointerAccess {
  const Platform::Canvas* Canvas = nullptr;
  const RayCaster* Caster = nullptr;
  std::string_view Obstacle;
};

// Walks from the graphic up to the root. The nearest enabled canvas supplies the canvas and the
// ray caster, while masks and groups further up can still block the pointer.
PointerAccess PointerAccessTo(const Graphic& graphic, const PointInSpaces& point) {
  PointerAccess access;
  bool groupsCount = true;
  bool masksCount = true;
  for (const GameObject* each = &graphic.Object(); each; each = each->Parent()) {
    const CanvasGroup* const group = groupsCount ? AtWork<CanvasGroup>(*each) : nullptr;
    if (group && !group->BlocksRayCasts()) {
      access.Obstacle = "a canvas group lets the pointer through";
      return access;
    }
    // Comes after the group's own check, so this group still counts and only those above it are
    // skipped.
    if (group && group->IgnoresParentGroups()) groupsCount = false;
    const RectMask* const mask = masksCount ? AtWork<RectMask>(*each) : nullptr;
    if (mask && !point.IsIn(mask->Rectangle())) {
      access.Obstacle = "a mask hides it there";
      return access;
    }
    const Canvas* const canvas = AtWork<Canvas>(*each);
    if (!canvas) continue;
    if (!access.Canvas) {
      access.Canvas = canvas;
      access.Caster = AtWork<RayCaster>(*each);
      if (!access.Caster) {
        access.Obstacle = "its canvas has no enabled ray caster";
        return access;
      }
    }
    // A canvas with its own sorting is drawn separately, so the masks of its ancestors don't apply.
    if (canvas->OverridesSorting()) masksCount = false;
  }
  if (!access.Canvas) access.Obstacle = "it is on no canvas";
  return access;
}

struct Hit {
  Graphic* Target = nullptr;
  SortingPlace Place;
  std::vector<size_t> Path;  // the scene's index, then the sibling indices from the root down
};

// Paths compare like words in a dictionary, so later siblings and descendants come out greater and
// count as further in front: {0, 2} < {0, 2, 0} < {0, 3}.
std::vector<size_t> PathOf(const GameObject& object) {
  std::vector<size_t> path;
  const GameObject* root = &object;
  for (const GameObject* each = &object; each; each = each->Parent()) {
    path.push_back(each->SiblingIndex());
    root = each;
  }
  const auto scenes = Runtime::Current().Scenes();
  const auto scene = std::ranges::find(scenes, &root->Scene(), &std::unique_ptr<Scene>::get);
  path.push_back(static_cast<size_t>(scene - scenes.begin()));
  std::ranges::reverse(path);
  return path;
}

PointInSpaces PointAt(Vector2 screen) {
  return PointInSpaces(Camera::Main().ScreenToWorldPoint(screen));
}

}  // namespace

void RayCasts::Add(Graphic& graphic) {
  // A graphic that is already listed keeps its place, so adding it twice leaves one entry.
  if (graphic._place >= 0) return;
  graphic._place = static_cast<int32_t>(_candidates.size());
  _candidates.push_back({&graphic.Rectangle(), &graphic});
}

void RayCasts::Remove(Graphic& graphic) {
  if (graphic._place < 0) return;
  // The last entry fills the gap, so nothing else has to move: removing place 1 of 4 entries puts
  // the one from place 3 there.
  const Candidate last = _candidates.back();
  _candidates[static_cast<size_t>(graphic._place)] = last;
  last.Target->_place = graphic._place;
  _candidates.pop_back();
  // Must come last: if the graphic was itself the last entry, the code above has just written its
  // old place back.
  graphic._place = -1;
}

// The entries hold plain pointers, which would otherwise still lead to the replaced rectangle.
void RayCasts::FollowReplaced(const RectTransform& rectangle) {
  for (const Graphic* const graphic : rectangle.Object().GetAll<Graphic>()) {
    if (graphic->_place >= 0)
      _candidates[static_cast<size_t>(graphic->_place)].Rectangle = &rectangle;
  }
}

std::vector<Graphic*> RayCasts::Cast(Vector2 screen, const RayCaster* caster) const {
  const PointInSpaces point = PointAt(screen);
  std::vector<Hit> hits;
  for (const auto& [rectangle, graphic] : _candidates) {
    if (!point.IsIn(*rectangle)) continue;
    if (!graphic->_isRayCastTarget || !graphic->IsHitAt(point.In(*rectangle))) continue;
    const PointerAccess access = PointerAccessTo(*graphic, point);
    if (!access.Obstacle.empty() || (caster && access.Caster != caster)) continue;
    hits.push_back({graphic, access.Canvas->DrawnPlace(), PathOf(graphic->Object())});
  }
  std::ranges::stable_sort(hits, [](const Hit& a, const Hit& b) {
    // Both keys are descending: the canvas decides first, and the position in the scene only among
    // hits with the same place.
    return a.Place != b.Place ? a.Place > b.Place : a.Path > b.Path;
  });
  std::vector<Graphic*> graphics(hits.size());
  std::ranges::transform(hits, graphics.begin(), &Hit::Target);
  return graphics;
}

Graphic* RayCasts::Topmost(Vector2 screen) const {
  const std::vector<Graphic*> hits = Cast(screen);
  return hits.empty() ? nullptr : hits.front();
}

std::string_view RayCasts::ObstacleTo(const Graphic& graphic, Vector2 screen) {
  if (!graphic.IsActiveAndEnabled()) return "it is not active";
  if (!graphic.IsRayCastTarget()) return "it ignores the pointer";
  const PointInSpaces point = PointAt(screen);
  if (!point.IsIn(graphic.Rectangle()) || !graphic.IsHitAt(point.In(graphic.Transform()))) {
    return "it isn't at this point";
  }
  return PointerAccessTo(graphic, point).Obstacle;
}

}  // namespace Platform
