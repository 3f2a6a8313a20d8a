"""Pictures that explain what items do in battle: the item, an arrow, and its effect."""

from art.board import TILES
from art.creatures import creature
from art.svg import *
from art.things import THINGS

AREA = (0, 0, 440, 240)
COLUMNS, ROWS, FIELD = 5, 4, 53
PICKED = (2, 1)


def field(x, y, content):
    return group(content, (160 + x * FIELD, 14 + y * FIELD), scale=FIELD / 100)


def burst():
    return soft(50, 50, 56, 56, "#ffe27a", .9) + shape(around(50, 50, 9, 46, 22), GOLD, 5, 0) + flat(star(50, 50, 20), WHITE)


def grid(changed=(), into="", turned=0):
    """A small board. The fields in `changed` show the drawing `into`, or a flash if it is empty."""
    names = list(ELEMENTS)
    rest = "".join(field(x, y, group(TILES["tile_" + names[(x * 2 + y * 3 + x * y * y) % len(names)].lower()], turn=turned * (-1) ** (x + y), around=(50, 50), scale=1 - abs(turned) / 90))
                   for x in range(COLUMNS) for y in range(ROWS) if (x, y) not in changed)
    return flat(box(152, 6, 281, 228, 18), "#171b3a") + rest + "".join(field(x, y, into or burst()) for x, y in changed)


def on_fighter(figure, sign):
    return soft(292, 120, 130, 116, "#fff2b0", .55) + figure + group(THINGS[sign], (336, 120), scale=1.02)


def infographic(effect, thing, hero):
    """Returns the picture for a skill's effect. The hero stands for any hero of the player."""
    x, y = PICKED
    around_it = [(x + i, y + j) for i in (-1, 0, 1) for j in (-1, 0, 1) if abs(i) + abs(j) < 2]
    ally = group(hero, (188, 8), scale=.72)
    shown = {
        "removed_item": lambda: grid([PICKED]),
        "removed_row": lambda: grid([(i, y) for i in range(COLUMNS)]),
        "removed_column": lambda: grid([(x, i) for i in range(ROWS)]),
        "spreading_colour": lambda: grid(around_it + [(x + 1, y + 1)], TILES["tile_red"]),
        "placed_item": lambda: grid([PICKED], TILES["bomb_round"]),
        "new_order": lambda: grid(turned=16),
        "flat_heal": lambda: on_fighter(ally, "health"),
        "revival": lambda: on_fighter(ally, "revival"),
        "flat_damage": lambda: on_fighter(group(creature("grey_wolf", 201, "Blue"), (196, 24), scale=.95), "burn"),
    }[effect]()
    arrow = shape("M112,108H128V94L150,120L128,146V132H112Z", GOLD, 5, 4)
    return shown + group(thing, (2, 66), scale=1.06) + arrow
