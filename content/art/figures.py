"""Turns drawings into skeletons: pictures on bones, and the motions of these bones. Lengths are in
units of the drawings, angles turn to the left, and a figure stands on 0, 0."""

import math

from art.heroes import BUILDS, HANGS_ON, JOINTS
from art.svg import group

SCALE = 1.5  # pixels on the page for each unit of a drawing

# The area of each part in the drawing of a hero with the common build: x, y, width and height.
HERO_PARTS = {"cape": (56, 148, 148, 164), "hair": (44, 50, 172, 156), "legs": (92, 230, 78, 84),
              "off_arm": (140, 60, 124, 240), "body": (56, 136, 148, 184), "arm": (40, 154, 76, 80), "hand": (-50, 56, 164, 258),
              "head": (40, -22, 180, 240)}
WRIST = (62, 209)


def poses(*poses):
    """Writes poses. Each is a time, and the values that differ from those at rest: Angle, Shift, Scale or Alpha."""
    return "[" + " ".join("{ Time: %g %s }" % (time, " ".join(f"{k}: {v}" for k, v in what.items())) for time, what in poses) + "]"


def motion(name, duration, **tracks):
    bones = " ".join(f'{{ Bone: "{bone}" Poses: {poses(*keys)} }}' for bone, keys in tracks.items())
    marks = {"attack": '{ Name: "hit" Time: 0.3 }', "skill": '{ Name: "hit" Time: 0.5 }'}.get(name, "")
    return f'{{ Name: "{name}" Duration: {duration} Events: [{marks}] Tracks: [{bones}] }}'


REST = {}
BREATH = [(0, REST), (1.2, {"Scale": "(1.015, 1.03)"}), (2.4, REST)]
HIT = motion("hit", .45, root=[(0, REST), (.08, {"Shift": "(-14, 0)", "Angle": 7}), (.2, {"Shift": "(8, 0)", "Angle": -3}), (.45, REST)])


def death(height):
    """A figure falls on its side. Wide figures end higher, or half of them would be in the ground."""
    return motion("death", 1, root=[(0, REST), (.15, {"Angle": 8}), (.6, {"Angle": 84, "Shift": f"(30, {height + 8})"}),
                                    (1, {"Angle": 84, "Shift": f"(30, {height})", "Alpha": 0})])


HERO_MOTIONS = [
    motion("idle", 2.4, body=BREATH, head=[(0, REST), (1.2, {"Shift": "(0, 3)", "Angle": 1.2}), (2.4, REST)],
           arm=[(0, REST), (1.3, {"Angle": -3, "Shift": "(0, 2)"}), (2.4, REST)], off_arm=[(0, REST), (1.3, {"Angle": 3, "Shift": "(0, 2)"}), (2.4, REST)]),
    motion("talk", 1.6, body=BREATH[:1] + [(.8, {"Scale": "(1.01, 1.03)"}), (1.6, REST)],
           head=[(0, REST), (.25, {"Angle": 5}), (.55, {"Angle": -4, "Shift": "(0, 3)"}), (.9, {"Angle": 3}), (1.25, {"Angle": -2}), (1.6, REST)],
           off_arm=[(0, REST), (.35, {"Angle": 26}), (.7, {"Angle": 12}), (1.05, {"Angle": 24}), (1.6, REST)]),
    motion("attack", .7, root=[(0, REST), (.18, {"Shift": "(-10, 0)", "Angle": 5}), (.3, {"Shift": "(26, 0)", "Angle": -9}), (.7, REST)],
           arm=[(0, REST), (.18, {"Angle": -80}), (.3, {"Angle": -24}), (.45, {"Angle": -20}), (.7, REST)],
           hand=[(0, REST), (.18, {"Angle": 66}), (.3, {"Angle": 92}), (.45, {"Angle": 84}), (.7, REST)]),
    motion("skill", 1.1, root=[(0, REST), (.25, {"Scale": "(1.06, .93)"}), (.5, {"Shift": "(0, 34)", "Scale": "(.97, 1.06)"}), (.85, {"Scale": "(1.05, .95)"}), (1.1, REST)],
           arm=[(0, REST), (.5, {"Angle": -76}), (.8, {"Angle": -68}), (1.1, REST)], hand=[(0, REST), (.5, {"Angle": 76}), (.8, {"Angle": 68}), (1.1, REST)], off_arm=[(0, REST), (.5, {"Angle": 44}), (.8, {"Angle": 38}), (1.1, REST)]), HIT, death(38)]
CREATURE_MOTIONS = [
    motion("idle", 2, root=[(0, REST), (1, {"Scale": "(.985, 1.035)"}), (2, REST)]),
    motion("talk", 1, root=[(0, REST), (.25, {"Scale": "(1.03, .96)", "Angle": 2}), (.5, {"Scale": "(.98, 1.04)"}), (.75, {"Scale": "(1.03, .96)", "Angle": -2}), (1, REST)]),
    motion("attack", .7, root=[(0, REST), (.18, {"Scale": "(1.1, .88)"}), (.3, {"Shift": "(0, -26)", "Scale": "(1.14, 1.14)"}), (.7, REST)]),
    motion("skill", 1.1, root=[(0, REST), (.25, {"Scale": "(1.12, .84)"}), (.5, {"Shift": "(0, 34)", "Scale": "(.94, 1.12)"}), (.85, {"Scale": "(1.1, .9)"}), (1.1, REST)]), HIT, death(84)]


def skeleton(bones, motions, bounds):
    return f'{{ Motions: [{" ".join(motions)}] Bones: [{" ".join(bones)}] Materials: ["PAGE"] Bounds: {bounds} }}'


def joint(name, parent, place, more=""):
    return f'{{ Name: "{name}" Parent: "{parent}" Position: ({place[0]:g}, {place[1]:g}) {more}}}'


def put(drawings, joints, middle, ground, motions, bounds):
    """Returns the page with all pictures of a figure, its size in pixels, and the skeleton.

    Drawings are (name, joint, area, content), from the back to the front. In the skeleton, all joints come
    before the pictures, so that pictures in the back can move with them, too."""
    page, places, x, y, row = "", [], 0, 0, 0
    for _, _, (_, _, width, height), _ in drawings:  # puts the pictures on the page in rows
        if x + width > 520:
            x, y, row = 0, y + row + 2, 0
        places.append((x, y))
        x, row = x + width + 2, max(row, height)
    whole = y + row
    bones = [joint("root", "", (0, 0))] + [joint(name, parent, (x - middle, ground - y)) for name, (parent, (x, y)) in joints.items()]
    for (name, parent, (left, top, width, height), content), (x, y) in zip(drawings, places):
        page += f'<svg x="{x * SCALE}" y="{y * SCALE}" width="{width * SCALE}" height="{height * SCALE}" viewBox="{left} {top} {width} {height}">{content}</svg>'
        bones.append(joint(f"{name}_picture", parent, (0, 0),
                           f"Area: ({left - middle}, {ground - top - height}, {width}, {height}) "
                           f"Part: ({x * SCALE}, {(whole - y - height) * SCALE}, {width * SCALE}, {height * SCALE}) "))
    return page, (522 * SCALE, whole * SCALE), skeleton(bones, motions, bounds)


def hero(parts, build):
    def spread(start, size, joint, move, scale):
        low, high = (joint + move + (edge - joint) * scale for edge in (start, start + size))
        return math.floor(low), 2 * math.ceil((high - math.floor(low)) / 2)

    def placed(part):
        """Returns the place of the part's joint and the area of the part, as the build changes them."""
        joint = HANGS_ON.get(part, part)
        (x, y), ((right, down), _, (wide, high)), (left, top, width, height) = JOINTS[joint], BUILDS[build][joint], HERO_PARTS[part]
        (left, width), (top, height) = spread(left, width, x, right, wide), spread(top, height, y, down, high)
        return (x + right, y + down), (left, top, width, height)

    joints = {"body": ("root", (130, 228))} | {name: ("body", placed(name)[0]) for name in ("head", "arm", "off_arm")}
    joints["hand"] = ("arm", [joint + move + (own - joint) * scale for own, joint, move, scale in zip(WRIST, JOINTS["arm"], *BUILDS[build]["arm"][::2])])
    hangs_on = HANGS_ON | {"legs": "root", "hand": "hand"}
    return put([(name, hangs_on.get(name, name), placed(name)[1], content) for name, content in parts if content],
               joints, 130, 312, HERO_MOTIONS, "(-100, 0, 200, 320)")


def creature(drawing, is_still=False):
    motions = [motion("idle", 1)] + CREATURE_MOTIONS[1:] if is_still else CREATURE_MOTIONS
    return put([("body", "root", (-14, -14, 228, 214), group(drawing))], {}, 100, 192, motions, "(-100, 0, 200, 200)")
