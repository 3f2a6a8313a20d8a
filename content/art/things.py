"""Drawings of things and signs by name, each 100 x 100."""

from art.creatures import maw, mushroom, wolf
from art.heroes import emblem, open_hand, weapon
from art.svg import *

RED, GREEN, BLUE, PURPLE = (ELEMENTS[name] for name in ("Red", "Green", "Blue", "Purple"))
PAPER, BROWN, PINK, ICE = "#fff0cf", "#8a5430", "#ff5a78", "#bfeaff"


def coin(x, y, size, sign=None):
    return shape(circle(x, y, size), GOLD, 4.5, 4) + line(circle(x, y, size * .72), dark(GOLD, .2), 3) \
        + (sign or flat(star(x, y, size * .5), dark(GOLD, .3)))


def badge(color, sign, corners=0, rim=GOLD):
    """A round sign, or one with corners."""
    outer = around(50, 50, corners, 46) if corners else circle(50, 50, 44)
    inner = around(50, 50, corners, 35) if corners else circle(50, 50, 34)
    return shape(outer, rim, 5, 4) + shape(inner, color, 3.5, 4) + sign


def element(name):
    color = ELEMENTS[name]
    return shape(circle(50, 50, 44), light(color, .25), 5, 0) + shape(circle(50, 50, 37), color, 0, 4) + emblem(name, 50, 51, 27)


def hero_class(color, sign):
    return shape(around(50, 50, 6, 47), light(color, .3), 5, 0) + shape(around(50, 50, 6, 38), color, 0, 4) + sign


def sword():
    blade = shape("M-11,16V-40L0,-53L11,-40V16Z", "#e6ecf8", 5, 0, flat("M0,-53H13V16H0Z", STEEL))
    return group(blade + shape(box(-22, 13, 44, 12, 5), GOLD, 5, 3) + limb("M0,28V38", "#6a4128", 8, 4) + shape(circle(0, 43, 8), RED, 4.5, 2), (41, 59), 45)


def swords(scale=1.0):
    blade = group(shape("M-6,10V-30L0,-40L6,-30V10Z", "#e6ecf8", 4, 3) + shape(box(-14, 8, 28, 8, 3), GOLD, 4, 2) + limb("M0,18V28", "#6a4128", 4, 3), turn=45)
    return group(blade + mirrored(blade, 0), (50, 52), scale=scale)


def arrow(turn, color=GOLD):
    return group(shape("M12,36H48V14L90,50L48,86V64H12Z", color), turn=turn, around=(50, 50))


def flask(color, sign="", neck=BROWN):
    return shape("M38,20H62V40C92,54 92,90 64,92H36C8,90 8,54 38,40Z", "#e6f7ff", inside=flat("M0,58Q25,50 50,58T100,58V100H0Z", color)
                 + flat(circle(34, 72, 4), light(color, .5)) + flat(circle(66, 80, 3), light(color, .5))) \
        + shape(box(33, 8, 34, 14, 4), neck, 5, 3) + sign + line("M26,66Q26,54 36,48", "#ffffff", 4, .8)


def heart(x, y, size, color=PINK, width=5.0):
    s = size / 40
    return group(shape("M0,36C-24,18 -40,4 -38,-16C-36,-36 -10,-38 0,-18C10,-38 36,-36 38,-16C40,4 24,18 0,36Z", color, width / s, 6), (x, y), scale=s)


def ticket(color, sign):
    return group(shape("M8,28H92V42A9,9 0 0 0 92,60V74H8V60A9,9 0 0 0 8,42Z", color, inside=line("M72,30V74", light(color, .5), 3)) + sign, turn=-12, around=(50, 50))


def chest(body, bands, stage):
    """Stages: 1 plain, 2 with bands, 3 fine and 4 open and full of treasure."""
    strap = "" if stage == 1 else "".join(shape(box(x, 30, 11, 62, 2), bands, 4, 2) for x in (18, 71))
    planks = line("M6,70H94M6,80H94", dark(body), 3)
    if stage < 4:
        return shape("M8,52Q8,22 30,22H70Q92,22 92,52Z", light(body, .1)) + shape(box(8, 50, 84, 42, 5), body, inside=planks) \
            + strap + shape(box(5, 46, 90, 10, 3), bands if stage > 1 else dark(body, .2), 4, 2) + shape(box(40, 42, 20, 25, 5), GOLD if stage > 1 else STEEL, 4, 3) \
            + flat(circle(50, 52, 3.5), INK) + flat("M48,52H52L54,61H46Z", INK)
    gems = "".join(coin(x, y, 9) for x, y in ((20, 46), (34, 42), (50, 40), (66, 42), (80, 46), (28, 50), (44, 50), (60, 50), (74, 51))) \
        + group(gem(GREEN), (30, 16), scale=.28) + group(gem(PINK), (54, 14), scale=.28)
    return soft(50, 34, 50, 36, "#ffe27a", .9) + shape("M10,34Q8,6 30,6H70Q92,6 90,34Z", dark(body, .35)) + gems \
        + shape(box(8, 54, 84, 38, 5), body, inside=planks) + "".join(shape(box(x, 54, 11, 38, 2), bands, 4, 2) for x in (18, 71)) \
        + shape(box(40, 52, 20, 23, 5), RED, 4, 3) + flat(circle(50, 61, 3.5), INK) + sparkle(14, 20, 9) + sparkle(86, 24, 8) + sparkle(50, 6, 7)


def gem(color):
    return shape("M26,14H74L96,42L50,92L4,42Z", color, inside=flat("M26,14L34,42L50,14L66,42L74,14Z", light(color, .45)) + flat("M34,42H66L50,92Z", light(color, .25))
                 + flat("M66,42H96L50,92Z", dark(color, .2))) + sparkle(30, 28, 10)


def crystal(color):
    return soft(50, 52, 48, 48, color, .5) + shape("M30,88L14,58L24,36L40,60V88Z", dark(color, .1), 4.5) + shape("M66,88L62,54L80,42L88,62L76,88Z", dark(color, .1), 4.5) \
        + shape("M34,92L30,38L50,6L70,38L66,92Z", color, inside=flat("M50,6L42,40L44,92H34L30,38Z", light(color, .5)) + flat("M50,6L60,40L56,92H70V38Z", dark(color, .15)))


def clock(color=WHITE, rim=BLUE):
    return shape(circle(50, 50, 43), rim) + shape(circle(50, 50, 32), color, 4, 3) + line("M50,30V50L64,58", INK, 6) + "".join(flat(circle(x, y, 2.5), INK) for x, y in ((50, 24), (76, 50), (50, 76), (24, 50)))


def calendar(sign=""):
    return shape(box(10, 18, 80, 74, 9), WHITE, inside=flat(box(0, 0, 100, 42), RED)) + line("M30,10V28M70,10V28", INK, 11) + line("M30,10V28M70,10V28", STEEL, 5) + sign


def hourglass(color, extra):
    return shape("M24,18H76C76,42 58,44 58,50S76,58 76,82H24C24,58 42,56 42,50S24,42 24,18Z", "#e6f7ff", inside=flat("M30,30H70L52,48V62L74,84H26L48,62V48Z", color)) \
        + shape(box(16, 8, 68, 13, 5), BROWN, 5, 3) + shape(box(16, 80, 68, 13, 5), BROWN, 5, 3) + extra


def shard(color):
    return shape("M14,12H60L52,28L70,34L58,50L78,62L64,72L70,90H14Z", GOLD) + shape("M21,19H50L44,32L60,38L48,52L66,64L54,72L58,83H21Z", color, 3, 0) \
        + flat("M26,83Q26,64 40,62Q52,64 55,83Z", WHITE) + flat(circle(40, 48, 13), WHITE) + sparkle(82, 24, 11) + sparkle(88, 78, 8)


def person(x, y, color, hair, skin, s=1.0):
    return group(shape("M-26,38Q-26,8 0,8Q26,8 26,38Z", color) + shape(circle(0, -10, 19), skin) + shape("M-20,-10Q-24,-34 0,-34Q24,-34 20,-10Q8,-24 -20,-10Z", hair, 4, 3)
                 + flat(circle(-6, -8, 2.6), INK) + flat(circle(6, -8, 2.6), INK) + line("M-5,0Q0,4 5,0", INK, 2.5), (x, y), scale=s)


def bomb(x=46, y=58, r=32):
    return limb(f"M{x + r * .5:g},{y - r * .8:g}Q{x + r * .8:g},{y - r * 1.4:g} {x + r * 1.15:g},{y - r * 1.15:g}", "#d9b98a", 5, 4) + shape(circle(x, y, r), "#4a4668", 5, 7) \
        + shape(group("", (0, 0)) and polygon((x + r * .25, y - r * .9), (x + r * .6, y - r * 1.1), (x + r * .9, y - r * .6), (x + r * .55, y - r * .45)), "#6f6a94", 4, 2) \
        + flat(circle(x - r * .4, y - r * .4, r * .2, r * .28), "#ffffff", .7) \
        + shape(around(x + r * 1.22, y - r * 1.15, 8, r * .42, r * .2), "#ffd23e", 3, 0) + flat(circle(x + r * 1.22, y - r * 1.15, r * .15), "#ff7a2e")


def gear(color=STEEL):
    teeth = "M" + "L".join(f"{50 + r * math.cos(a):.1f},{50 + r * math.sin(a):.1f}" for i in range(8) for r, a in
                           ((34, math.radians(45 * i - 15)), (46, math.radians(45 * i - 10)), (46, math.radians(45 * i + 10)), (34, math.radians(45 * i + 15)))) + "Z"
    return shape(teeth, color) + shape(circle(50, 50, 14), "#3a4778", 5, 0)


def shield(color, sign="", rim=STEEL):
    return shape("M50,6Q70,18 90,16C92,56 80,80 50,95C20,80 8,56 10,16Q30,18 50,6Z", rim) + shape("M50,18Q66,26 79,26C79,54 70,72 50,83C30,72 21,54 21,26Q34,26 50,18Z", color, 4, 4) + sign


def up_down(sign, is_up):
    tip = shape("M76,54L96,76H84V96H68V76H56Z", GREEN, 4, 3) if is_up else shape("M76,96L96,74H84V54H68V74H56Z", RED, 4, 3)
    return group(sign, (-5, -5), scale=.9) + tip


def status(color, sign):
    return shape(box(7, 7, 86, 86, 20), color, 5, 5) + sign


def snow(color="#ffffff", s=1.0):
    arm = line("M0,0V-34M0,-22L-9,-31M0,-22L9,-31", color, 7)
    return group("".join(group(arm, turn=60 * i) for i in range(6)), (50, 50), scale=s)


def skull(s=1.0, color=WHITE):
    return group(shape("M-34,-6C-34,-50 34,-50 34,-6Q34,10 22,16V32H-22V16Q-34,10 -34,-6Z", color) + flat(circle(-14, -6, 9, 10), INK) + flat(circle(14, -6, 9, 10), INK)
                 + flat("M0,6L-5,16H5Z", INK) + line("M-8,22V31M0,22V31M8,22V31", INK, 3), (50, 54), scale=s)


def drop(color, x=50, y=54, s=1.0):
    return group(shape("M0,-42C12,-18 30,-4 30,14A30,28 0 0 1 -30,14C-30,-4 -12,-18 0,-42Z", color) + line("M-17,14A18,18 0 0 0 -4,30", "#ffffff", 5, .8), (x, y), scale=s)


def phoenix_feather():
    """Barbs that part like flames, an eye in the middle and a bare quill."""
    vane = ("M50,2C64,10 76,24 75,40L65,39C73,47 73,58 66,66L58,62C60,71 56,78 50,83"
            "C42,79 35,73 33,64L42,63C30,58 25,48 27,38L36,39C28,28 34,12 50,2Z")
    return soft(50, 50, 48, 48, "#ff9a3e", .6) + group(
        limb("M50,104V74", "#ffe9b0", 4.5, 3) + shape(vane, "#ff5a2e", inside=flat(
            "M50,14C62,24 66,36 62,50C60,60 56,70 50,78C44,70 40,60 38,50C34,36 38,24 50,14Z", GOLD))
        + flat("M50,22C59,31 59,44 50,50C41,44 41,31 50,22Z", "#c2263f") + flat(circle(50, 39, 4.5), WHITE)
        + line("M50,54V84", "#fff3c4", 3.5), turn=32, around=(50, 50))


def held(kind, color, move, scale, turn=0):
    return group(weapon(kind, color), move, turn, scale)


def league(number):
    """A shield with wings; the third of each metal has a crown."""
    tier, rank = divmod(number, 3)
    metal = ("#a9643a", "#e0904a", "#b4c2e4", "#f7bb32", "#5fd4f4")[tier]
    wing = shape("M36,34C20,32 8,22 3,8C-2,26 2,38 10,44C6,44 4,43 2,41C3,54 10,61 19,62C16,64 13,64 11,63C17,74 28,74 36,68Z", ("#ffe9c8", "#ffe9c8", WHITE, WHITE, "#e8fbff")[tier], 4, 3,
                 line("M10,44Q20,46 30,44M19,62Q26,62 32,58", INK, 2.4, .5))
    stars = "".join(shape(star(x, y, size), "#fff3b8", 3, 2) for x, y, size in (((50, 50, 20),), ((36, 48, 14), (64, 48, 14)), ((50, 36, 13), (36, 58, 13), (64, 58, 13)))[rank])
    crown = shape("M34,20L31,3L42,11L50,0L58,11L69,3L66,20Z", GOLD, 4, 3) if rank == 2 else ""
    return wing + mirrored(wing, 50) + group(shield(metal, stars, rim=("#7a4228", "#b0602c", "#eaf0ff", "#fff0b0", "#dcfaff")[tier]), around=(50, 58), scale=.74) + crown


# What lies on a fighter: the colour of its plate, and the sign on it.
STATUSES = {"poison": ("#4a6a9e", drop("#8fe03a", 42, 58, .72) + shape(circle(73, 34, 11), "#8fe03a", 4, 3) + shape(circle(80, 62, 7), "#8fe03a", 4, 2)), "bleeding": ("#a8203a", drop(PINK, 36, 46, .62) + drop(PINK, 66, 62, .5)),
            "frost": ("#4aa8e8", snow(s=1.05)), "burn": ("#7a2340", flame(50, 52, .9)), "silence": ("#5a4690", shape("M20,24H80V64H52L34,80V64H20Z", WHITE, 4.5, 3) + line("M36,34L64,56M64,34L36,56", RED, 7)),
            "mirror": ("#2f8f9e", shape(circle(50, 40, 25, 28), GOLD, 4.5, 3) + shape(circle(50, 40, 17, 20), "#d9f7ff", 3, 3) + limb("M50,70V84", GOLD, 6, 4)), "delirium": (PURPLE, line("M50,50m-28,0a28,28 0 1 1 28,28a20,20 0 1 1 14,-34a13,13 0 1 1 -18,18", WHITE, 7)),
            "blinding": ("#55506e", shape("M14,50Q50,14 86,50Q50,86 14,50Z", WHITE, 4.5, 3) + flat(circle(50, 50, 14), INK) + line("M20,82L80,18", RED, 9)), "link_of_fate": ("#c23f7a", heart(36, 44, 20, WHITE, 4) + heart(64, 60, 20, GOLD, 4))}
THINGS = {
    "hand": group(shape("M37,56V15Q37,6 46,6T55,15V44Q56,37 63,38T70,47Q72,41 78,43T84,52Q87,47 91,50T95,58V74Q95,96 70,96H56Q46,96 39,86L19,64Q14,56 21,52T33,57Z", WHITE, 5, 4)
                  + line("M55,44V58M70,48V60M84,53V63", INK, 4), turn=-14, around=(50, 50), scale=.92),
    # Currencies, and other things that players pay for battles, summons and events
    "gold": coin(36, 38, 24) + coin(68, 42, 24) + coin(50, 66, 27),
    "gems": gem("#38c98b"), "elixir": flask(PURPLE), "energy": shape("M58,4L14,56H44L36,96L86,38H54Z", GOLD),
    "experience": shape(around(50, 50, 6, 46), "#1fb8a6") + line("M28,50L50,30L72,50M28,70L50,50L72,70", WHITE, 10),
    "brew": shape("M70,40H88Q96,62 70,74Z", "#d9a03c", 5, 3) + shape(box(18, 30, 54, 62, 8), "#f0a92e", inside=line("M32,48V84M45,48V84M58,48V84", "#ffd77a", 6))
    + shape("M14,42Q6,26 22,24Q26,10 42,16Q56,6 64,20Q82,20 76,40Q68,48 62,40Q54,52 46,42Q36,50 30,40Q20,48 14,42Z", WHITE),
    "energy_flask": flask("#ffd23e", group(shape("M58,4L14,56H44L36,96L86,38H54Z", GOLD, 9), (34, 50), scale=.33)),
    "arena_energy": group(swords(), (-4, 0), scale=.95) + group(shape("M58,4L14,56H44L36,96L86,38H54Z", GOLD, 9), (54, 48), scale=.5),
    "arena_medal": shape("M30,4H50L58,44L38,48Z", BLUE, 5, 3) + shape("M70,4H50L42,44L62,48Z", RED, 5, 3) + coin(50, 66, 28),
    "arena_reroll": ticket(PURPLE, line("M28,60A15,15 0 1 1 52,60", WHITE, 6) + flat("M44,56H62L52,70Z", WHITE)),
    "daily_token": badge(BLUE, flat(star(50, 50, 22), "#ffe9a0"), 0, STEEL), "epic_token": shape(around(50, 50, 9, 47, 40), GOLD) + shape(circle(50, 50, 32), PURPLE, 4) + shape(star(50, 50, 23), "#ffe27a", 4, 3),
    "elemental_token": badge("#3a3564", "".join(emblem(name, 50 + 18 * math.sin(a * 1.2566), 50 - 18 * math.cos(a * 1.2566), 9) for a, name in enumerate(ELEMENTS))),
    "auto_loot_ticket": ticket(GOLD, group(swords(), (17, 26), scale=.5)), "portal_ticket": ticket(PURPLE, line("M42,51m-14,0a14,14 0 1 1 14,14a9,9 0 1 1 4,-16", "#d9f3ff", 5)),
    "tower_key": group(shape("M50,6A22,22 0 1 1 44,49L44,92H24V80H34V72H24V60H34V48A22,22 0 0 1 50,6Z", GOLD) + shape(circle(50, 28, 9), "#3a4778", 4, 0), turn=38, around=(50, 50)),
    "daily_points": badge(GREEN, flat(star(50, 50, 22), WHITE), 0), "weekly_points": badge("#ff8a2e", "".join(flat(circle(50 + 19 * math.sin(math.tau * i / 7), 50 - 19 * math.cos(math.tau * i / 7), 6), WHITE) for i in range(7)), 8),
    "quest_pass_points": badge(RED, group(shape("M10,30L30,50L50,14L70,50L90,30L82,82H18Z", GOLD, 8), (27, 27), scale=.46), 6), "mission_points": badge("#2aa8a0", line("M32,50L46,64L70,36", WHITE, 10), 0),
    "calendar_stamp": calendar(shape(star(50, 67, 24), GOLD, 4, 2)),
    "waiting": hourglass(GOLD, ""), "gold_hour": hourglass(GOLD, coin(76, 72, 18)), "elixir_hour": hourglass(PURPLE, group(flask(PURPLE), (54, 50), scale=.45)),
    "lantern": held("lantern", RED, (50, 78), 1.22), "festival_star": soft(50, 50, 50, 50, "#ffe27a", .8) + shape(star(50, 52, 42), "#ff8f3e") + shape(star(50, 53, 24), "#ffe27a", 0, 2),
    "wooden_chest": chest(BROWN, STEEL, 1), "golden_chest": chest("#e79a2a", "#ffe27a", 3), "moon_candle": soft(50, 24, 34, 26, "#ffe9a0", .9) + flame(50, 22, .45) + shape(box(32, 42, 36, 46, 5), "#cdb5f5", inside=flat("M30,42H70V54Q62,66 58,52Q50,62 46,50Q40,72 34,52Z", WHITE)) + emblem("Purple", 50, 70, 11) + shape(box(20, 84, 60, 10, 5), GOLD, 4, 2),
    "spark": soft(50, 50, 48, 48, "#ffe27a", .8) + flame(50, 52, .95), "first_light": soft(50, 62, 50, 48, "#fff2b0", .9) + clipped(shape(around(50, 70, 12, 48, 34), "#ff9a3e", 5, 3) + shape(circle(50, 70, 27), "#ffe27a", 4, 4), box(0, 0, 100, 70)) + shape(box(2, 68, 96, 13, 4), GREEN, 4.5, 3),
    "moon_shard": soft(50, 50, 48, 48, PURPLE, .7) + shape("M62,8A42,42 0 1 0 92,66A36,36 0 0 1 62,8Z", "#dcc7ff") + sparkle(72, 36, 13, "#ffe9a0"),
    "mallet": held("hammer", RED, (31, 70), .68, 38), "barrel": shape("M22,10H78Q94,50 78,92H22Q6,50 22,10Z", BROWN, inside=line("M38,10Q30,50 38,92M62,10Q70,50 62,92", dark(BROWN), 3) + line("M10,30H90M10,72H90", STEEL, 11)),
    "anvil": shape("M10,28H90Q88,48 64,52V66L78,74V88H22V74L36,66V52Q14,50 10,28Z", "#77809e"), "paint_pot": limb("M64,40L84,8", BROWN, 6, 4) + shape(box(16, 40, 62, 50, 8), STEEL, inside=line("M16,66H80", "#8f9ab5", 5)) + shape("M12,42Q46,26 84,42V58Q74,66 70,54Q62,74 54,56Q44,62 40,54Q30,84 22,54Q12,58 12,42Z", PINK),
    "bomb": bomb(), "bellows": group(shape("M-8,44L26,38V62L-8,56Z", STEEL, 5, 3) + shape("M22,42L76,24Q86,50 76,76L22,58Z", "#e08a3c", 5, 4, inside=line("M38,30Q44,50 38,70M52,24Q60,50 52,76M66,20Q75,50 66,80", dark("#e08a3c", .55), 5))
                                       + limb("M24,42L91,20", WOOD, 10) + limb("M24,58L91,80", WOOD, 10), move=(-2, 2), turn=-45, scale=.86, around=(50, 50)),
    "healing_potion": flask(PINK, heart(50, 68, 15, WHITE, 0)), "phoenix_feather": phoenix_feather(),
    "flask_of_fire": flask("#ff8a2e", flame(50, 68, .42)),
    "ascension_crystal": crystal("#8a7bff"),
    "chest_1": chest(BROWN, STEEL, 1), "chest_2": chest("#a8562e", STEEL, 2), "chest_3": chest("#7a3fd0", GOLD, 3), "chest_4": chest("#f0a020", "#ffe27a", 4),
    # Icons of the interface
    "close": shape("M24,8L50,34L76,8L92,24L66,50L92,76L76,92L50,66L24,92L8,76L34,50L8,24Z", RED), "check": shape("M8,52L24,38L40,54L76,14L92,28L42,88Z", GREEN), "tick": shape("M8,52L24,38L40,54L76,14L92,28L42,88Z", "#ffffff"), "plus": shape("M36,8H64V36H92V64H64V92H36V64H8V36H36Z", GREEN), "minus": shape(box(10, 36, 80, 28, 6), RED),
    "arrow_right": arrow(0), "arrow_down": arrow(90), "arrow_up": arrow(270), "play": shape("M18,8L92,50L18,92Z", GREEN), "pause": shape(box(16, 10, 26, 80, 7), WHITE) + shape(box(58, 10, 26, 80, 7), WHITE), "fast": shape("M8,14L50,50L8,86Z", GOLD) + shape("M48,14L92,50L48,86Z", GOLD),
    "settings": gear(), "mail": shape(box(6, 20, 88, 62, 7), PAPER) + line("M10,78L38,50M90,78L62,50", "#c9a77a", 4) + shape("M8,22H92L50,60Z", WHITE, 4.5, 3) + shape(circle(50, 54, 11), RED, 4, 2) + heart(50, 55, 6, WHITE, 0),
    "friends": person(68, 40, GREEN, "#33273f", "#a0663d", .95) + person(36, 56, BLUE, "#dc5a26", "#f7c59f", 1.05), "profile": shape(circle(50, 50, 44), BLUE, 5, 0) + clipped(person(50, 62, GOLD, "#7a4526", "#f7c59f", 1.25), circle(50, 50, 41)),
    "calendar": calendar() + "".join(flat(box(x, y, 12, 10, 2), "#9fd08a") for x in (22, 44, 66) for y in (50, 66)) + shape(star(72, 74, 15), GOLD, 3.5, 2),
    "quests": shape(box(16, 14, 68, 78, 8), "#c9793a") + shape(box(24, 24, 52, 60, 3), PAPER, 3, 0) + shape(box(34, 6, 32, 18, 5), STEEL, 5, 3) + line("M44,42H68M44,56H68M44,70H58", "#a58a6a", 4) + "".join(flat(circle(34, y, 4), BLUE) for y in (42, 56, 70)) + shape("M56,74L64,66L72,74L90,52L97,60L74,92Z", GREEN, 4, 3),
    "missions": shape("M20,12H80V80H20Z", PAPER, inside=line("M32,30H66M32,44H66M32,58H54", "#a58a6a", 5)) + shape(box(10, 6, 80, 13, 6), RED, 5, 3) + shape(box(10, 78, 80, 13, 6), RED, 5, 3) + shape(circle(68, 64, 11), RED, 4, 2),
    "lock": line("M28,48V34A22,22 0 0 1 72,34V48", INK, 19) + line("M28,48V34A22,22 0 0 1 72,34V48", STEEL, 10) + shape(box(14, 44, 72, 48, 9), GOLD) + flat(circle(50, 62, 7), INK) + flat("M46,62H54L57,80H43Z", INK),
    "clock": clock(), "info": shape(circle(50, 50, 44), BLUE) + flat(circle(50, 28, 7.5), WHITE) + flat(box(43, 41, 14, 37, 5), WHITE), "alert": shape(circle(50, 50, 44), RED) + flat("M41,20H59L56,58H44Z", WHITE) + flat(circle(50, 73, 7.5), WHITE), "question": shape(circle(50, 50, 44), PURPLE) + line("M36,38Q36,24 50,24T64,38Q64,46 50,54V60", WHITE, 10) + flat(circle(50, 76, 6.5), WHITE),
    "tower": line("M50,22V4", INK, 5) + shape("M52,4L78,11L52,19Z", BLUE, 4, 2) + shape("M18,42L50,14L82,42Z", RED) + shape("M28,42H72L78,94H22Z", "#aab3cd", inside=line("M24,56H44M52,66H76M24,78H40", "#808aab", 4)) + shape("M40,94V76A10,10 0 0 1 60,76V94Z", BROWN, 4, 2) + shape(box(43, 48, 14, 14, 6), "#ffe08a", 4, 0),
    "arena": shape("M6,40L12,84Q50,98 88,84L94,40Z", "#e0b070", inside="".join(flat(f"M{x},94V68a6,6 0 0 1 12,0V94Z", "#6b432e") for x in (14, 30, 44, 58, 74))) + shape(circle(50, 38, 44, 19), "#efc98e") + shape(circle(50, 38, 30, 11), "#b97a4a", 4, 0) + line("M12,34V10M88,34V10", INK, 4) + shape("M13,8L32,14L13,21Z", RED, 3, 0) + shape("M87,8L68,14L87,21Z", BLUE, 3, 0),
    "map": shape("M6,20L36,10L66,20L94,10V80L66,90L36,80L6,90Z", "#f0dfae", inside=flat("M36,0V100H66V0Z", "#cfe39b") + line("M14,76Q30,50 48,60T84,34", "#c9793a", 5)) + shape("M64,8A20,20 0 0 1 84,28Q82,44 64,60Q46,44 44,28A20,20 0 0 1 64,8Z", RED, 4.5, 3) + flat(circle(64, 28, 7), WHITE),
    "inventory": line("M34,26Q34,8 50,8T66,26", INK, 16) + line("M34,26Q34,8 50,8T66,26", BROWN, 7) + shape("M14,30H86L92,84Q92,94 80,94H20Q8,94 8,84Z", "#a8663a") + shape("M12,28H88V54Q50,70 12,54Z", "#c9793a", 4.5, 4) + shape(box(40, 52, 20, 20, 4), GOLD, 4.5, 3),
    "home": shape("M18,46H82V92H18Z", PAPER) + shape(box(66, 14, 14, 26, 2), "#a8562e", 4.5, 2) + shape("M50,8L96,50L86,60L50,28L14,60L4,50Z", RED) + shape("M39,92V68A11,11 0 0 1 61,68V92Z", BROWN, 4.5, 3),
    "summon": ticket(GOLD, group(shape("M10,30L30,50L50,14L70,50L90,30L82,82H18Z", PAPER, 7), (19, 28), scale=.45)) + sparkle(88, 14, 12) + sparkle(12, 86, 10), "heroes": shape("M50,8C80,8 88,34 86,62L68,92H60V62H40V92H32L14,62C12,34 20,8 50,8Z", STEEL) + shape("M43,8H57V58H43Z", GOLD, 4, 2) + line("M22,50H38M62,50H78", INK, 7) + shape("M50,10C50,-6 82,-4 90,14Q82,24 76,18Q66,10 50,14Z", RED, 4.5, 3),
    "shop": shape(box(14, 40, 72, 52, 4), PAPER) + shape(box(24, 58, 22, 34, 2), BROWN, 4, 2) + shape(box(54, 58, 24, 18, 2), "#8fdcff", 4, 2) + "".join(shape(f"M{6 + 17.6 * i:g},12h17.6v32a8.8,10 0 0 1 -17.6,0Z", RED if i % 2 == 0 else WHITE, 4, 2) for i in range(5)),
    "trophy": line("M26,22H10Q10,50 32,50M74,22H90Q90,50 68,50", INK, 14) + line("M26,22H10Q10,50 32,50M74,22H90Q90,50 68,50", GOLD, 6) + shape("M22,8H78Q80,52 56,62V76H44V62Q20,52 22,8Z", GOLD) + shape(box(28, 76, 44, 17, 4), BROWN, 5, 3) + flat(star(50, 32, 14), "#fff3b8"),
    "crown": shape("M8,34L30,50L50,12L70,50L92,34L84,86H16Z", GOLD) + "".join(shape(circle(x, y, 7), c, 4, 2) for x, y, c in ((8, 31, BLUE), (50, 11, RED), (92, 31, BLUE))) + shape("M50,56L59,67L50,78L41,67Z", RED, 3.5, 2), "star": shape(star(50, 53, 47), GOLD), "star_ascended": shape(star(50, 53, 47), "#ff6aa8") + flat(star(50, 54, 20), "#ffd0e4"),
    "health": heart(50, 52, 44), "attack": sword(), "defence": shield(BLUE, flat(star(50, 50, 18), WHITE)), "speed": shape("M44,10H76V54L92,70V88H34Q26,70 44,54Z", "#a8663a") + shape(box(40, 8, 40, 13, 4), "#e0b070", 4.5, 3) + shape(box(30, 84, 66, 10, 3), "#6a4128", 4, 2) + shape("M44,40L4,26Q8,40 20,44Q8,44 10,52Q18,62 44,60Z", WHITE, 4.5, 3), "power": shape(around(50, 48, 10, 46, 34), GOLD) + shape("M30,36Q30,24 40,26Q46,18 54,24Q64,20 66,30Q76,32 72,46L68,66H36Q24,50 30,36Z", "#f7c59f", 4.5, 4) + line("M42,28V42M54,27V42M65,32V44M34,50Q46,44 56,52", INK, 3.5) + shape(box(33, 66, 38, 24, 4), RED, 4.5, 3),
    "twinkle": flat("M50,2Q55,45 98,50Q55,55 50,98Q45,55 2,50Q45,45 50,2Z", WHITE), "glow": soft(50, 50, 50, 50, WHITE),
    # The outline of a gift, for badges
    "collect": flat(box(8, 34, 36, 19, 4) + box(56, 34, 36, 19, 4) + box(14, 60, 30, 34, 4) + box(56, 60, 30, 34, 4), WHITE)
    + line("M50,30C24,32 18,6 34,7Q46,9 50,30C54,9 66,7 66,7C82,6 76,32 50,30", WHITE, 9),
    "critical": shape(around(50, 50, 8, 46, 26), "#ff8a2e") + shape(around(50, 50, 8, 27, 15), "#ffe27a", 0, 2), "mana": drop(BLUE), "skill_level": shape(box(12, 6, 76, 88, 14), PURPLE, 6, 4) + shape(star(50, 50, 27), GOLD, 4, 2), "gift": shape(box(14, 42, 72, 50, 5), PINK) + shape(box(7, 28, 86, 20, 5), light(PINK, .15)) + shape(box(42, 28, 16, 64, 1), GOLD, 4, 2) + shape("M50,28C20,30 20,4 36,6Q48,10 50,28C80,30 80,4 64,6Q52,10 50,28Z", GOLD, 5, 3), "ranking": shape(box(6, 52, 30, 40, 3), STEEL) + shape(box(64, 62, 30, 30, 3), "#cf8a4a") + shape(box(34, 34, 32, 58, 3), GOLD) + shape(star(50, 17, 15), "#ffe27a", 4, 2) + line("M50,50V74", WHITE, 8),
    "search": limb("M62,62L88,88", BROWN, 11) + shape(circle(42, 42, 33), STEEL) + shape(circle(42, 42, 22), "#c4efff", 4, 4), "filter": shape("M8,12H92L60,52V90L40,76V52Z", BLUE), "sort": shape("M30,8L52,36H38V92H22V36H8Z", GREEN, 4.5, 3) + shape("M70,92L48,64H62V8H78V64H92Z", BLUE, 4.5, 3), "edit": group(shape("M38,4H62V70L50,94L38,70Z", GOLD) + flat("M46,84H54L50,93Z", INK) + shape(box(38, 4, 24, 16, 3), PINK, 4.5, 2), turn=40, around=(50, 50)), "delete": shape("M18,30H82L74,92H26Z", STEEL) + shape(box(10, 18, 80, 14, 4), STEEL, 5, 3) + line("M38,44L40,78M50,44V78M62,44L60,78", INK, 5) + shape(box(36, 8, 28, 12, 4), STEEL, 5, 2), "refresh": line("M80,38A33,33 0 1 0 82,60", INK, 24) + line("M80,38A33,33 0 1 0 82,60", GREEN, 13) + shape("M92,8V46H56Z", GREEN, 5, 2),
    "sound": shape("M8,34H28L54,12V88L28,66H8Z", WHITE) + line("M66,36Q76,50 66,64M78,24Q96,50 78,76", INK, 13) + line("M66,36Q76,50 66,64M78,24Q96,50 78,76", GOLD, 6), "music": shape("M34,14L86,6V66A14,12 0 1 1 74,56V30L46,34V78A14,12 0 1 1 34,68Z", PURPLE), "language": shape(circle(50, 50, 43), BLUE, inside=flat("M14,30Q34,8 50,20Q58,36 40,44Q36,60 24,56Z", "#7fd36a") + flat("M56,52Q80,40 90,56Q84,84 64,84Z", "#7fd36a")) + line("M8,50H92M50,8Q24,50 50,92Q76,50 50,8", WHITE, 2.5, .7),
    "link": line("M44,34L56,22A16,16 0 0 1 80,46L66,60M56,66L44,78A16,16 0 0 1 20,54L34,40M40,60L60,40", INK, 19) + line("M44,34L56,22A16,16 0 0 1 80,46L66,60M56,66L44,78A16,16 0 0 1 20,54L34,40M40,60L60,40", STEEL, 9), "camera": shape(box(8, 28, 84, 60, 10), STEEL) + shape(box(34, 14, 32, 20, 5), STEEL, 5, 2) + shape(circle(50, 57, 21), BLUE, 5, 5), "eye": shape("M4,50Q50,-4 96,50Q50,104 4,50Z", WHITE) + eye(50, 50, 19, BLUE), "level_up": shape("M50,6L92,46H70V92H30V46H8Z", GREEN), "ascend": shape("M50,4L88,36L74,50L50,30L26,50L12,36Z", GOLD, 4.5, 3) + shape("M50,34L88,66L74,80L50,60L26,80L12,66Z", "#ff8a2e", 4.5, 3) + flat(star(50, 84, 13), "#ffe27a"), "target": shape(circle(50, 50, 38), RED) + shape(circle(50, 50, 25), WHITE, 0, 0) + shape(circle(50, 50, 13), RED, 0, 2) + "".join(group(shape("M50,34L40,4H60Z", WHITE, 4, 2), turn=a, around=(50, 50)) for a in (0, 90, 180, 270)), "auto": shape(box(6, 6, 70, 70, 14), GOLD, 5.5, 3) + shape(box(16, 16, 50, 50, 8), PURPLE, 4, 0, flat(star(41, 42, 20), WHITE)) + shape("M54,46L98,71L54,96Z", GREEN, 5.5, 3),
    "wheel": shape(circle(50, 52, 43), GOLD) + "".join(clipped(flat(f"M50,52L{50 + 60 * math.cos(math.radians(45 * i)):.1f},{52 + 60 * math.sin(math.radians(45 * i)):.1f}L{50 + 60 * math.cos(math.radians(45 * i + 45)):.1f},{52 + 60 * math.sin(math.radians(45 * i + 45)):.1f}Z", (RED, WHITE, BLUE, GOLD)[i % 4]), circle(50, 52, 34)) for i in range(8)) + shape(circle(50, 52, 10), GOLD, 4, 2) + shape("M50,28L38,4H62Z", PINK, 4.5, 2),
    "team_level": shape(around(50, 50, 6, 47), "#24418f", 5, 0) + shape(around(50, 50, 6, 38), "#3f7fe8", 0, 4) + line(around(50, 50, 6, 30), "#8cc4ff", 2.5, .7),
    # Pictures that distinguish offers with similar rewards
    "old_map": group(shape("M12,20Q32,28 50,20T88,20V80Q68,88 50,80T12,80Z", "#f2d79c", 5, 4, inside=flat("M86,92V62L72,74L58,92Z", "#dba964", .7)
                           + line("M27,72L32,66M39,60L46,58M53,61L59,57", BROWN, 5) + line("M55,33L73,49M73,33L55,49", INK, 14) + line("M55,33L73,49M73,33L55,49", RED, 7))
                     + shape(box(4, 10, 17, 82, 8), "#e0a95c", 4.5, 3) + shape(box(79, 8, 17, 82, 8), "#e0a95c", 4.5, 3), turn=-7, around=(50, 50)) + coin(38, 83, 14),
    "smiths_order": soft(50, 40, 46, 36, "#fff0a0", .8) + group(shape("M10,28H90Q88,48 64,52V66L78,74V88H22V74L36,66V52Q14,50 10,28Z", "#77809e"), (0, 11), scale=.94, around=(50, 50))
    + held("hammer", RED, (84, 37), .55, -66) + sparkle(13, 30, 13, WHITE) + sparkle(30, 8, 8, WHITE),
    "three_stalls": "".join(group(line("M4,30V84M36,30V84", INK, 9) + line("M4,30V84M36,30V84", BROWN, 4) + good + shape(box(-1, 66, 42, 25, 3), "#c9793a", 4.5, 3)
                                  + "".join(shape(f"M{-3 + 15.4 * i:g},10h15.4v20a7.7,8 0 0 1 -15.4,0Z", WHITE if i == 1 else color, 4, 2) for i in range(3)), move, scale=size)
                            for color, good, move, size in ((BLUE, group(flask(PURPLE), (5, 38), scale=.3), (3, 6), .8), (GREEN, coin(20, 56, 12), (65, 6), .8), (RED, group(shape(around(50, 50, 9, 47, 40), GOLD) + shape(star(50, 50, 26), PURPLE, 6, 3), (5, 38), scale=.3), (29, 8), 1.02))),
    "long_ladder": soft(60, 22, 40, 30, "#fff0a0", .8) + group("".join(limb(f"M34,{y}H66", "#e0a95c", 6, 4) for y in (34, 50, 66, 82)) + limb("M32,18V96", WOOD, 8, 4) + limb("M68,18V96", WOOD, 8, 4), (-5, -2), 20, .92, around=(50, 50))
    + shape(star(68, 22, 21), GOLD, 4.5, 3) + sparkle(92, 42, 9, WHITE) + sparkle(38, 10, 8, WHITE),
    # Elements and classes
    **{name.lower(): element(name) for name in ELEMENTS},
    "attacker": hero_class(RED, group(swords(), (7, 6), scale=.86)), "tank": hero_class(BLUE, group(shield("#8fbcff", line("M50,20V82M24,46H76", WHITE, 6), WHITE), (22, 22), scale=.56)), "healer": hero_class("#2fae6e", shape("M41,24H59V41H76V59H59V76H41V59H24V41H41Z", WHITE, 4.5, 3)), "support": hero_class("#e0912a", limb("M36,24V78", WHITE, 4, 4) + shape("M38,24H74L66,37L74,50H38Z", WHITE, 4.5, 3) + flat(star(52, 38, 9), "#ff8a2e")), "mage": hero_class(PURPLE, shape("M32,64Q38,26 62,20Q68,28 60,32L68,64Z", "#cdb0ff", 4.5, 4) + shape("M18,68Q50,50 82,68Q50,80 18,68Z", "#cdb0ff", 4.5, 3) + flat(star(50, 48, 8), "#ffe27a")),
    # Statuses of fighters
    "attack_up": up_down(swords(1.1), True), "attack_down": up_down(swords(1.1), False), "defence_up": up_down(shield(BLUE), True), "defence_down": up_down(shield(BLUE), False),
    "critical_up": up_down(shape(around(50, 50, 8, 44, 24), "#ff8a2e"), True), "critical_down": up_down(shape(around(50, 50, 8, 44, 24), "#ff8a2e"), False), "accuracy_up": up_down(shape(circle(50, 50, 40), RED) + shape(circle(50, 50, 25), WHITE, 0, 0) + shape(circle(50, 50, 12), RED, 0, 0), True), "accuracy_down": up_down(shape(circle(50, 50, 40), RED) + shape(circle(50, 50, 25), WHITE, 0, 0) + shape(circle(50, 50, 12), RED, 0, 0), False),
    **{name: status(*look) for name, look in STATUSES.items()},
    "regeneration": heart(46, 48, 36, "#4cc96a") + shape("M70,54H84V68H98V82H84V96H70V82H56V68H70Z", WHITE, 4, 2), "barrier": soft(50, 50, 50, 50, "#7fe0ff", .6) + shape(around(50, 50, 6, 44), "#7fcfff", 5, 7) + line("M50,8V92M14,30L86,70M86,30L14,70", WHITE, 3, .7), "ghost": shape("M16,90V44Q16,8 50,8T84,44V90L70,80L60,92L50,80L40,92L30,80Z", "#d9ecff") + flat(circle(38, 44, 6, 8), INK) + flat(circle(62, 44, 6, 8), INK) + flat(circle(50, 62, 6, 8), INK), "dead": skull(1.15), "revival": soft(50, 50, 50, 50, "#ffe27a", .8) + heart(50, 54, 34) + f'<ellipse cx="50" cy="12" rx="22" ry="6" fill="none" stroke="{INK}" stroke-width="9"/><ellipse cx="50" cy="12" rx="22" ry="6" fill="none" stroke="#ffe27a" stroke-width="4"/>',
}
for number in range(15):
    THINGS[f"league_{number + 1}"] = league(number)


def marked(drawing, sign):
    """The sign of a skill's first effect, with the small sign of another effect in its corner."""
    return group(drawing, (-3, -3), scale=.92) + group(THINGS[sign], (46, 46), scale=.56)


def falling(x, y, s):
    return group(flame(0, 0), (x, y), 35, s)


BELL = shape(circle(50, 80, 11), "#c9793a", 5, 3) + shape("M50,8C76,8 74,40 78,56Q80,68 92,74H8Q20,68 22,56C26,40 24,8 50,8Z", GOLD) + line("M26,58H74", dark(GOLD), 4)
SHOT = limb("M0,30V-30", WOOD, 5, 4) + shape("M0,-54L14,-26L0,-32L-14,-26Z", STEEL, 4, 2) + shape("M0,20L12,32V50L0,40L-12,50V32Z", GREEN, 4, 2)
JAWS = group(maw(0, 0, 26, 30), (50, 24), scale=1.75)
# The pictures of skills that would otherwise look like others.
SKILLS = {
    "hammer_fall": shape(around(32, 70, 9, 34, 19), "#ffd24a", 5, 3) + held("hammer", RED, (90, 14), .78, -136), "oath_of_brothers": marked(STATUSES["link_of_fate"][1], "defence"),
    "amber_bond": shape("M34,8L70,4L94,34L90,72L58,96L20,88L4,56L10,26Z", "#ffa52e", 5, 5, flat("M34,8L70,4L48,30L10,26Z", "#ffe08a", .8)) + heart(39, 47, 16, WHITE, 4) + heart(61, 62, 16, "#e8474d", 4),
    "creaking_blow": held("fork", RED, (22, 84), .74, 40), "comet_edge": marked(held("axe", RED, (24, 88), .86, 26), "bleeding"), "harpoon": marked(held("trident", BLUE, (18, 92), .82, 42), "clock"),
    "hidden_arrow": marked(group(SHOT, (38, 56), 30) + group(SHOT, (68, 44), 30), "bleeding"), "two_dreams": marked(held("daggers", PURPLE, (30, 78), 1.1, 64) + held("daggers", PURPLE, (76, 78), 1.1, -16), "delirium"),
    "tusks": marked(shape("M22,96C-4,66 14,20 66,6C50,32 56,60 74,76Q52,100 22,96Z", WHITE), "bleeding"), "grave_bark": THINGS["arrow_up"] + line("M14,84L86,18", INK, 18) + line("M14,84L86,18", RED, 9),
    "bite": JAWS, "feast": marked(JAWS, "health"), "sun_bite": marked(shape(around(50, 50, 10, 54, 38), GOLD) + group(JAWS, (15, 16), scale=.7), "health"),
    "fern_song": marked(held("leafstaff", GREEN, (24, 172), 1.36, 12), "health"), "night_venom": marked(drop("#8fe03a"), "blinding"), "forest_dream": marked(held("daggers", GREEN, (34, 80), 1.4, 64), "health"), "warm_bread": marked(held("bread", GOLD, (50, 82), 1.2), "health"),
    "still_moon": marked(shape("M62,6A44,44 0 1 0 94,66A36,36 0 0 1 62,6Z", "#e9d8ff"), "health"), "moss_balm": marked(flask("#6cbf4a"), "health"), "healing_draught": THINGS["healing_potion"],
    "ember_rain": falling(28, 60, .8) + falling(72, 68, .74) + falling(58, 24, .6), "cinder_storm": "".join(falling(x, y, .8) + shape(around(x + 8, y + 14, 7, 17, 14), "#6a5a66", 4.5, 4) for x, y in ((64, 26), (24, 46), (66, 68))),
    "volcano_heart": soft(50, 20, 50, 40, "#ffb03a", .9) + shape("M4,94L34,34H66L96,94Z", "#7a4a54", inside=flat("M30,30H70L66,56L58,48L54,76L46,52L38,62Z", "#ff7a2e")) + heart(50, 20, 18),
    "ash_cloud": shape("M20,62Q0,58 6,40Q12,28 26,32Q32,8 54,12Q74,12 76,32Q96,30 96,48Q94,64 78,62Z", "#8d8490") + "".join(flame(x, y, .36) for x, y in ((24, 80), (50, 88), (76, 78))), "read_stars": marked(held("book", PURPLE, (50, 74), 1.3) + shape(star(50, 20, 20), GOLD, 4.5, 3), "frost"),
    "chain_lightning": marked(shape("M54,2L14,56H42L30,98L84,38H54L72,2Z", "#ffd24a"), "mana"), "lost_shadows": marked(THINGS["ghost"].replace("#d9ecff", "#5a4690"), "mana"),
    "noon_bell": marked(BELL, "silence"), "morning_bell": marked(BELL, "attack_up"), "frozen_breath": marked(snow("#8fe0ff", 1.2), "silence"), "mushroom_tales": marked(group(mushroom(GREEN), scale=.5), "delirium"),
    "bark_wall": marked(shield("#a8663a", line("M38,30V70M50,26V78M62,30V70", dark(WOOD), 4)), "mirror"), "lighthouse": marked(flat("M50,24L2,4V44ZM50,24L98,4V44Z", "#fff3b0", .9) + shape("M36,96L42,36H58L64,96Z", WHITE, inside=flat("M30,50H70V64H30ZM30,78H70V92H30Z", RED)) + shape(box(40, 16, 20, 20, 2), "#ffe27a", 4.5, 3) + shape("M34,18L50,2L66,18Z", RED, 4.5, 3), "defence"),
    "war_howl": marked(group(wolf(STEEL), (-2, 2), scale=.52), "attack_up"), "bog_tide": marked(shape("M2,92C2,40 24,10 62,12Q92,16 94,44Q78,30 64,42Q56,72 98,76V92Z", "#6cbf4a", inside=line("M18,84Q22,44 54,26M38,86Q36,62 48,46", "#b8f07a", 6)), "poison"),
    "cold_hands": marked(group(open_hand(0, 0, "#8fd8ff"), (50, 66), scale=2.5), "frost"), "no_rest": marked(THINGS["bellows"], "revival"), "nine_chains": THINGS["link"]}


def skill(color, sign):
    """The card of a skill: its sign in rays of its colour. A status fills its card and gives it its own colour."""
    drawing = clipped(group(SKILLS.get(sign) or THINGS[sign], (15, 15), scale=.7), box(14, 14, 72, 72, 10))
    if sign in STATUSES:
        color, drawing = STATUSES[sign]
        drawing = group(drawing, (9, 9), scale=.82)
    rays = "".join(flat(f"M50,50L{50 + 90 * math.cos(math.radians(a)):.1f},{50 + 90 * math.sin(math.radians(a)):.1f}L{50 + 90 * math.cos(math.radians(a + 11)):.1f},{50 + 90 * math.sin(math.radians(a + 11)):.1f}Z", light(color, .25), .6) for a in range(0, 360, 24))
    return shape(box(4, 4, 92, 92, 18), GOLD, 5, 3) + shape(box(12, 12, 76, 76, 12), dark(color, .2), 4, 0, rays + soft(50, 50, 40, 40, "#ffffff", .5)) + drawing


def hero_shard(figure, color):
    """The torn half of a hero's portrait."""
    torn = "M14,10H58L50,28L68,36L56,52L76,62L62,74L68,90H14Z"
    return shape(torn, GOLD) + clipped(flat(box(0, 0, 100, 100), light(color, .2)) + group(figure, (-26, -4), scale=.52), "M21,17H46L40,32L56,39L44,53L64,64L52,73L56,83H21Z") + sparkle(84, 22, 11) + sparkle(88, 78, 8)


def thing(name, kind):
    """Returns the picture of an item. An item without an entry gets the picture of its kind."""
    kinds = {"Gold": "gold", "Gem": "gems", "Elixir": "elixir", "Energy": "energy", "Beer": "brew", "HeroShards": "heroes", "BattleItem": "bomb", "Ascension": "ascension_crystal", "EventKey": "festival_star",
             "AutoOpenLoot": "chest_2", "Craft": "arena_medal", "DailySummon": "daily_token", "EpicSummon": "epic_token", "TowerKey": "tower_key"}
    return THINGS.get(name) or THINGS[kinds.get(kind, "gift")]


# The icon for each effect of a skill. A skill with several effects has the icon of the first one that is
# listed here. Damage always counts as the last effect.
SKILL_SIGNS = {"burn": "burn", "poison": "poison", "frost": "frost", "silence": "silence", "delirium": "delirium", "revival": "revival", "blinding": "blinding", "shared_fate": "link_of_fate", "mirror": "mirror", "red_barrier": "barrier", "defence_break": "defence_down",
               "regeneration": "regeneration", "heal": "health", "flat_heal": "health", "attack_change": "attack_up", "critical_change": "critical_up", "defence_change": "defence_up", "mana_theft": "mana", "mana_fire": "mana", "draining_strike": "bleeding",
               "removed_item": "mallet", "removed_row": "barrel", "removed_column": "anvil", "spreading_colour": "paint_pot", "placed_item": "bomb", "new_order": "bellows", "flat_damage": "flask_of_fire", "damage": "attack", "no_effect": "eye"}
OWN_SIGNS = {"breaking_hammer": "defence_down", "thorn_hide": "critical"} | {name: name for name in SKILLS}
# The colours of skills' cards, by their first effect. Cards of skills with other effects are purple.
SKILL_COLORS = {RED: "damage flat_damage draining_strike burn defence_break", "#2fae6e": "heal flat_heal regeneration revival", BLUE: "defence_change mirror red_barrier shared_fate", "#e0912a": "attack_change critical_change"}


def skill_look(name, skill):
    effects = [effect[1:] for effect in skill.get("Effects", []) if isinstance(effect, str)]
    effects.sort(key=lambda effect: effect == "damage")  # damage comes last, since most skills have it
    first = next((effect for effect in effects if effect in SKILL_SIGNS), None)
    if not first:
        raise ValueError(f"no effect of the skill {name} has a sign in SKILL_SIGNS of art/things.py")
    return next((color for color, kinds in SKILL_COLORS.items() if first in kinds.split()), PURPLE), OWN_SIGNS.get(name, SKILL_SIGNS[first])


# The icons of statuses by what they change. Some changes have two icons: "up" for a buff, and "down" for a
# debuff.
STATUS_SIGNS = {"Poison": "poison", "Frost": "frost", "Burn": "burn", "Bleed": "bleeding", "Delirium": "delirium", "BlockSkillUsage": "silence", "Reflect": "mirror", "LifeLink": "link_of_fate", "HealPerTurn": "regeneration", "ChangeHealAmount": "health", "ManaMultiplier": "mana",
                "Barrier": "barrier", "Immunity": "barrier", "Attack": "attack_{0}", "Defense": "defence_{0}", "CriticalChance": "critical_{0}", "Accuracy": "accuracy_{0}"}


def status_look(changed, kind):
    for change, sign in STATUS_SIGNS.items():
        if changed.endswith(change):
            return sign.format("up" if kind == "Buff" else "down")
    raise ValueError(f"a status that changes {changed} has no sign in STATUS_SIGNS of art/things.py")
