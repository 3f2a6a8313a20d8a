"""Drawings for the battle's board, each 100 x 100: tiles, things on them, bombs, and things that fly."""

from art.creatures import creature
from art.heroes import emblem
from art.svg import *
from art.things import RED, THINGS, bomb, shield, snow

FIELD = box(5, 5, 90, 90, 17)


def tile(color, sign, width=2.5):
    """A block with a lower edge and a shine."""
    return flat(box(4, 9, 92, 90, 18), INK, .45) + flat(FIELD, deep(color, .3)) + sky(box(5, 5, 90, 78, 16), light(color, .08), color) \
        + flat("M12,24Q12,10 26,10H74Q88,10 88,24V29Q50,40 12,29Z", "#ffffff", .22) + sign + line(FIELD, deep(color, .5), width) + line("M13,25Q14,14 26,13", "#ffffff", 5, .9)


def bare(sign, ground="#2c3363"):
    return sky(box(5, 5, 90, 90, 17), dark(ground, .1), light(ground, .1)) + line(FIELD, "#161a3c", 4) + sign


def points(ways, color=GOLD):
    return "".join(group(shape("M50,1L68,21H32Z", color, 4, 3), turn=way, around=(50, 50)) for way in ways)


def ball(color, sign):
    return shape(circle(50, 50, 29), color, 5, 6) + sign + flat(circle(34, 37, 4, 3), "#ffffff", .8)


def ice(thick):
    cracks = ("", "M20,30L40,44L34,66M80,70L64,58L70,34", "M20,30L40,44L34,66M80,70L64,58L70,34M50,8L54,28L44,40M30,86L44,74L62,84")[3 - thick]
    return tile(("#d3effa", "#b4e2f7", "#93d0f2")[thick - 1], snow("#ffffff", .78) + (line(cracks, "#5aaee0", 4, .9) if cracks else ""))


def chains(count):
    """Chains over a tile's corners. They leave the sign in the middle visible, which tells the tile's colour."""
    link = lambda x, y, turn: group(line(box(-9, -5, 18, 10, 5), INK, 9) + line(box(-9, -5, 18, 10, 5), STEEL, 4.5), (x, y), turn)
    corner = link(9, 91, -45) + link(24, 76, -45)
    lower = corner + mirrored(corner, 50)
    return lower + (group(lower, turn=180, around=(50, 50)) if count > 1 else "") + shape(box(37, 76, 26, 22, 6), GOLD, 4.5, 3) + flat(circle(50, 87, 4), INK)


def cloud(count):
    puff = "M14,70Q2,54 18,44Q18,24 38,28Q50,10 66,26Q86,24 86,44Q100,56 86,70Q76,82 62,76Q50,86 38,77Q22,82 14,70Z"
    return shape(puff, "#eef3ff" if count == 1 else "#a9b2d6", 4.5, 7, flat(circle(50, 84, 44, 17), "#8d97c8", .5)) + (shape("M54,52L40,70H50L44,90L64,64H54L60,52Z", GOLD, 3.5, 2) if count > 1 else "")


def planks(color, lines, sign=""):
    return tile(color, line(lines, dark(color, .4), 4) + "".join(flat(circle(x, y, 4), dark(color, .5)) for x in (16, 84) for y in (20, 78)) + sign)


def beam(color):
    return soft(50, 50, 50, 50, color, .9) + flat(around(50, 50, 8, 48, 10), "#ffffff", .9) + soft(50, 50, 22, 22, "#ffffff", 1, .3)


TILES = {
    **{f"tile_{name.lower()}": tile(color, emblem(name, 50, 46, 31, deep(color, .5))) for name, color in ELEMENTS.items()},
    "tile_wall": tile("#8d97b3", line("M8,34H92M8,62H92M50,8V34M28,34V62M72,34V62M50,62V82", "#59617f", 5)), "tile_rock": tile("#6b6f8a", shape("M20,74L26,40L48,22L74,32L84,62L70,80H32Z", "#9aa0bc", 4, 7)),
    "tile_rubble": bare(shape("M16,82L20,60L38,54L50,82Z", "#8a7a70", 4, 4) + shape("M44,84L52,50L74,46L86,84Z", "#a3928a", 4, 4) + shape("M32,54L44,34L60,44L54,58Z", "#b5a59a", 4, 4)),
    "tile_shield_1": planks("#b0733f", "M8,34H92M8,62H92"), "tile_shield_2": planks("#8a5430", "M8,34H92M8,62H92", group(shield(STEEL, flat(star(50, 50, 18), WHITE)), (25, 22), scale=.5)), "tile_shield_3": planks("#6a4128", "M8,34H92M8,62H92M20,8L80,88M80,8L20,88", group(shield(GOLD, flat(star(50, 50, 18), WHITE)), (22, 20), scale=.56)),
    **{f"tile_iron_{name.lower()}": tile("#77809e", shape(circle(50, 47, 29), color, 4, 5) + emblem(name, 50, 47, 19) + "".join(flat(circle(x, y, 4), "#c9d2ea") for x in (17, 83) for y in (18, 77))) for name, color in ELEMENTS.items()},
    "tile_poison": bare(shape("M12,62Q8,34 34,32Q50,14 68,32Q94,36 88,62Q80,86 50,84Q18,86 12,62Z", "#7fc93e", 4.5, 6) + "".join(shape(circle(x, y, r), "#b5f070", 3, 2) for x, y, r in ((34, 52, 9), (60, 44, 7), (66, 66, 10))) + flat(circle(44, 68, 4), "#d9ffa0")),
    "tile_key": bare(soft(50, 50, 44, 44, "#ffe27a", .6) + group(THINGS["tower_key"], (14, 14), scale=.72)), "tile_event_key": bare(soft(50, 50, 44, 44, "#ffb0e0", .6) + group(THINGS["festival_star"], (15, 13), scale=.7)),
    "ice_1": ice(1), "ice_2": ice(2), "ice_3": ice(3), "chains_1": chains(1), "chains_2": chains(2), "cloud_1": cloud(1), "cloud_2": cloud(2),
    # Bombs, and the icons on tiles that show which bomb a match would make
    **{name: drawing for element, color in (("", None), *((f"_{name.lower()}", color) for name, color in ELEMENTS.items())) for name, drawing in (
        (f"bomb_row{element}", bare(points((90, 270)) + ball(color or "#77809e", clipped(flat("M42,20H58V80H42Z", WHITE), circle(50, 50, 27))))),
        (f"bomb_column{element}", bare(points((0, 180)) + ball(color or "#77809e", clipped(flat("M20,42H80V58H20Z", WHITE), circle(50, 50, 27))))),
        (f"bomb_cross{element}", bare(points((0, 90, 180, 270)) + ball(color or "#77809e", flat("M44,30H56V44H70V56H56V70H44V56H30V44H44Z", WHITE)))))},
    "tile_iron": tile("#77809e", shape(circle(50, 47, 29), "#59617f", 4, 5) + "".join(flat(circle(x, y, 4), "#c9d2ea") for x in (17, 83) for y in (18, 77))),
    "tile_mob": bare(group(creature("ash_imp", 0, "Purple"), (8, 4), scale=.42)),
    "bomb_round": bare(group(bomb(), (2, 2), scale=.96)), "bomb_color": bare("".join(shape(circle(50 + 34 * math.cos(i * math.pi / 5), 50 + 34 * math.sin(i * math.pi / 5), 10), list(ELEMENTS.values())[i % 5], 3.5, 3) for i in range(10)) + shape(circle(50, 50, 28), GOLD, 5, 5) + flat(around(50, 50, 8, 21, 13), "#fff0b8") + flat(circle(50, 50, 8), "#ff9a2e")), 
    **{f"icon_{name}": shape(circle(50, 50, 43), "#2a2a4e", 5, 0) + "".join(group(flat("M50,12L66,32H55V50H45V32H34Z", color), turn=way, around=(50, 50)) for way, color in ways) for name, ways in (
        ("row", ((90, GOLD), (270, GOLD))), ("column", ((0, GOLD), (180, GOLD))), ("row_or_column", ((0, "#8d97c8"), (180, "#8d97c8"), (90, GOLD), (270, GOLD))), ("cross", ((0, GOLD), (90, GOLD), (180, GOLD), (270, GOLD))))},
    "icon_small_cross": shape(circle(50, 50, 43), "#2a2a4e", 5, 0) + flat("M41,22H59V41H78V59H59V78H41V59H22V41H41Z", GOLD),
    "icon_round": shape(circle(50, 50, 43), "#e0e6f8", 5, 0) + group(bomb(), (18, 18), scale=.62), "icon_color": shape(circle(50, 50, 43), "#2a2a4e", 5, 0) + group("".join(flat(circle(50 + 26 * math.cos(i * 1.2566), 50 + 26 * math.sin(i * 1.2566), 12), color) for i, color in enumerate(ELEMENTS.values()))),
    # Projectiles and other effects
    **{f"spark_{name.lower()}": soft(50, 50, 48, 48, color, .9) + flat(circle(50, 50, 19), light(color, .75)) + sparkle(50, 50, 42) for name, color in ELEMENTS.items()},
    "blast": beam("#ffb03a"), "aim": line(circle(50, 50, 42), INK, 11) + line(circle(50, 50, 42), RED, 5.5) + "".join(group(shape("M50,21L41,2H59Z", WHITE, 3.5, 2), turn=a, around=(50, 50)) for a in (0, 90, 180, 270)), "ring": line(circle(50, 50, 40), "#ffffff", 9, .9) + line(circle(50, 50, 40), "#ffe27a", 4), "smoke": soft(38, 56, 34, 34, "#d9dcf0", .9, .3) + soft(64, 58, 32, 32, "#c0c5e0", .9, .3) + soft(50, 38, 34, 34, "#eef0fa", .9, .3), "slash": flat("M8,84Q30,30 94,10Q60,50 8,84Z", "#ffffff", .95) + flat("M20,74Q44,40 88,16Q60,46 20,74Z", "#bfe6ff"),
    # The mist on which ghosts float
    "mist": soft(50, 58, 49, 34, "#d6f1ff", .95, .25) + soft(26, 62, 25, 24, "#ffffff", .8) + soft(74, 62, 25, 24, "#ffffff", .8)
    + line("M12,70Q22,52 34,66T58,64T84,70M26,82Q40,70 52,80T78,80", "#ffffff", 4, .85),
    "can_choose": line(box(7, 7, 86, 86, 17), "#fff1b8", 5),
    "chosen": line(box(7, 7, 86, 86, 17), "#ffffff", 9) + line(box(7, 7, 86, 86, 17), "#ffe27a", 5),
}
