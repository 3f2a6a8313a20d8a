"""Drawings of enemies, bosses and obstacles, each 200 x 200. Their feet are at y = 190."""

from art.heroes import emblem, hero
from art.svg import *


def angry(x, y, size, iris="#ffc22e", gap=22, lid=None):
    """Two eyes below lowered lids."""
    pair = ""
    for side in (-1, 1):
        cx = x + side * gap
        whole = circle(cx, y, size, size * 1.05)
        pair += flat(whole, WHITE) + clipped(flat(circle(cx - side * size * .15, y + size * .15, size * .62), iris) + flat(circle(cx - side * size * .15, y + size * .2, size * .36), INK)
                                             + flat(circle(cx - side * size * .15 - size * .25, y - size * .05, size * .18), "#ffffff")
                                             + flat(polygon((cx - side * size * 1.3, y + size * .05), (cx + side * size * 1.3, y - size * 1.0), (cx, y - 2 * size), (cx - side * size * 1.5, y - size * 1.2)), lid or INK), whole) \
            + line(whole, INK, 5) + line(f"M{cx - side * size},{y + size * .1 - 2}L{cx + side * size * 1.05},{y - size * .75}", INK, 6)
    return pair


def maw(x, y, width, height, fangs=2, tongue="#ff7a8a"):
    path = f"M{x - width},{y}Q{x},{y + height * .35} {x + width},{y}Q{x + width * .85},{y + height} {x},{y + height}Q{x - width * .85},{y + height} {x - width},{y}Z"
    inner = flat(circle(x, y + height, width * .55, height * .35), tongue)
    places = [x + width * (2 * (i + .5) / fangs - 1) * .82 for i in range(fangs)]
    teeth = "".join(flat(polygon((p - 6, y - 1), (p + 6, y - 1), (p, y + 15)), WHITE) + line(f"M{p - 6},{y + 2}L{p},{y + 16}L{p + 6},{y + 2}", INK, 2) for p in places)
    return clipped(flat(path, "#5c1230") + inner + group(teeth, (0, height * .06)), path) + line(path, INK, 5)


def paws(x, color, gap=26, claws=True):
    one = shape(f"M{x - gap - 21},190Q{x - gap - 23},168 {x - gap},168Q{x - gap + 23},168 {x - gap + 21},190Z", color) \
        + (line(f"M{x - gap - 7},189V181M{x - gap + 7},189V181", INK, 3.5) if claws else "")
    return one + mirrored(one, x)


def both(part, x=100):
    return part + mirrored(part, x)


def beast(color, ears, muzzle=None, extra="", tail="", iris="#ffc22e", belly=None):
    """A round animal with a muzzle: ears and tail make wolves, foxes, boars and bears."""
    muzzle = muzzle or light(color, .55)
    body = shape("M46,188C38,136 58,112 100,112S162,136 154,188Z", color, inside=flat(circle(100, 176, 32, 42), belly or muzzle, .9))
    head = shape("M34,92C34,50 62,30 100,30S166,50 166,92C166,126 138,142 100,142S34,126 34,92Z", color)
    return tail + body + paws(100, color) + ears + head + shape("M58,108C58,90 78,86 100,86S142,90 142,108C142,134 124,146 100,146S58,134 58,108Z", muzzle, 4.5, 4) \
        + angry(100, 74, 15, iris, 26, dark(color)) + shape("M88,92H112Q110,106 100,106Q90,106 88,92Z", INK, 0, 0) + maw(100, 114, 25, 22) + extra


def wolf(color):
    ear = shape("M44,64L34,8L82,36Z", color, inside=flat("M48,50L42,22L68,38Z", "#ffb3c2"))
    tail = shape("M150,176C186,178 200,150 188,120Q178,132 164,134Q170,150 148,156Z", color)
    return beast(color, both(ear), tail=tail)


def hound(color):
    """A dog from a grave, with hanging ears, a face of bone and a collar with spikes."""
    bone = "#f0ead8"
    ear = shape("M58,34C26,30 6,58 12,102Q22,118 36,106Q48,90 50,66Z", dark(color))
    tail = shape("M150,176C186,178 204,140 186,102Q180,128 164,138Q166,152 148,156Z", color)
    mask = shape("M64,52Q100,24 136,52L144,92H56Z", bone, 0, 0)
    collar = shape("M48,138Q100,168 152,138L150,153Q100,182 50,153Z", "#3a3350", 4.5, 3) + "".join(shape(polygon((x - 6, y), (x + 6, y), (x, y + 13)), bone, 3, 0) for x, y in ((64, 152), (82, 159), (118, 159), (136, 152)))
    head = beast(color, "", bone, collar + shape(circle(100, 166, 9, 10), GOLD, 4, 2), tail, "#a6ff5a")
    return head.replace(angry(100, 74, 15, "#a6ff5a", 26, dark(color)), mask + angry(100, 74, 15, "#a6ff5a", 26, dark(color))) + both(ear)


def old_wolf(color):
    """The leader of the wolves, with a pale mane, a torn ear and a single great fang."""
    ears = shape("M44,64L34,8L82,36Z", color, inside=flat("M48,50L42,22L68,38Z", "#ffb3c2")) + shape("M156,64L166,8L152,20L146,14L140,26L118,36Z", color, inside=flat("M152,50L154,26L132,38Z", "#ffb3c2"))
    mane = shape("M28,90L4,108L28,116L10,142L38,138L34,164L62,150L74,172L100,158L126,172L138,150L166,164L162,138L190,142L172,116L196,108L172,90Z", light(color, .55))
    fang = shape("M76,118L90,120Q92,142 78,158Q70,138 76,118Z", WHITE, 4, 3)
    return beast(color, mane + ears, light(color, .75), line("M128,50L146,98M126,74l16,-6", "#ffb3c2", 4) + fang, iris="#ff5a4a")


def beetle(color):
    legs = "".join(limb(f"M60,{y}L{x},{y + 8}L{x - 6},{y + 26}", "#4a2440", 7, 4) for y, x in ((118, 22), (138, 16), (158, 26)))
    horn = shape("M88,62C80,40 86,22 74,6C96,10 100,26 100,26C100,26 104,10 126,6C114,22 120,40 112,62Z", "#4a2440")
    return both(legs) + horn + shape("M30,136C30,84 58,62 100,62S170,84 170,136C170,174 138,190 100,190S30,174 30,136Z", color,
                                     inside=line("M100,130V190", INK, 5) + "".join(flat(circle(x, y, r), "#4a2440") for x, y, r in ((58, 150, 11), (142, 150, 11), (76, 176, 8), (124, 176, 8)))) \
        + shape("M44,104C44,72 70,56 100,56S156,72 156,104Q156,132 100,132T44,104Z", "#4a2440") + angry(100, 90, 15, "#ffd23e") + maw(100, 108, 22, 17) \
        + soft(100, 172, 30, 18, "#ffb03a", .6)


def mushroom(color):
    return both(shape("M64,128Q30,126 30,150Q44,158 64,148Z", "#fbeccb")) + shape("M62,100C62,130 52,160 54,188H146C148,160 138,130 138,100Z", "#fbeccb") + paws(100, "#e6c08c", 24, False) \
        + shape("M10,96C10,40 52,10 100,10S190,40 190,96Q190,110 174,108Q100,96 26,108Q10,110 10,96Z", color,
                inside="".join(flat(circle(x, y, r, r * .9), "#f5ffd8") for x, y, r in ((64, 44, 18), (126, 58, 21), (30, 84, 14), (150, 24, 10), (178, 86, 12), (92, 88, 9)))) \
        + angry(100, 126, 14, "#8fd14a", 21) + line("M82,160Q100,148 118,160", INK, 6) + "".join(flat(circle(x, 150, 9, 5), "#f0907a", .6) for x in (68, 132))


def imp(color):
    horns = both(shape("M54,60C20,58 12,34 18,10C34,32 50,30 74,42Z", "#fbeccb", inside=line("M22,40L36,30M38,52L48,38", "#c9a77a", 4)))
    tail = limb("M150,168C190,180 196,140 182,122", color, 8, 5) + shape("M182,92L200,126H166Z", dark(color), 5, 3)
    return tail + horns + both(shape("M40,124C10,120 6,144 18,156Q34,160 44,148Z", color)) + shape("M36,188C24,120 34,40 100,40S176,120 164,188Z", color, inside="".join(flat(circle(x, y, r), dark(color), .5) for x, y, r in ((82, 54, 8), (100, 50, 6), (118, 56, 8), (48, 150, 6), (152, 146, 6))) + flat(circle(100, 190, 44, 36), light(color), .6)) \
        + angry(100, 88, 19, "#ffb52e", 25, dark(color)) + maw(100, 122, 40, 40, 4) + paws(100, dark(color, .1))


def bat(color, crown=""):
    wing = shape("M62,96C48,60 28,48 6,40C14,64 4,80 2,112Q14,100 26,110Q34,124 40,118Q50,112 60,124Z", dark(color, .2), inside=line("M62,100L10,46M62,104L26,108", INK, 4))
    ears = both(shape("M60,62L50,2L92,40Z", color, inside=flat("M64,50L58,18L80,40Z", "#ff9ec4")))
    return both(wing) + ears + shape("M44,112C44,66 66,40 100,40S156,66 156,112C156,158 132,180 100,180S44,158 44,112Z", color, inside=flat(circle(100, 166, 38, 34), light(color, .35)) + line("M88,152l6,6l6,-6M102,152l6,6l6,-6M95,164l6,6l6,-6", dark(color), 4)) \
        + shape("M72,178h20v12h-20ZM108,178h20v12h-20Z", "#f0a060", 4, 2) + angry(100, 88, 21, "#ffc22e", 25, dark(color)) + flat("M94,110H106L100,118Z", INK) + maw(100, 122, 24, 24) + crown


def bird(color, wing="M40,104C14,112 10,144 24,168Q50,160 58,124Z", extra=""):
    return shape("M146,120L196,96L180,122L198,134L176,140L184,160L140,150Z", dark(color, .2)) + shape("M34,120C34,64 62,36 100,36S162,64 162,120C162,160 136,180 98,180S34,160 34,120Z", color, inside=flat(circle(92, 160, 44, 42), WHITE)) \
        + shape("M100,36C84,22 86,8 92,2Q100,14 102,20Q108,4 118,4Q116,24 108,36Z", dark(color), 4.5, 3) + both(shape(wing, "#3d3a5c")) \
        + angry(100, 86, 19, "#5ac8e8", 25, dark(color)) + shape("M72,108Q100,96 128,108L100,142Z", "#ff9a2e") + line("M76,113Q100,118 124,113", INK, 4) + both(line("M84,180V190M74,190H94", INK, 6)) + extra


def golem(color, stone, glow, top="", sign=""):
    """A giant of blocks: ice, brass or rock."""
    arm = shape(box(4, 62, 46, 52, 14), stone) + shape(box(2, 106, 46, 60, 14), stone, inside=line("M14,168V150M25,168V150M36,168V150", INK, 4))
    return both(arm) + shape(box(58, 152, 34, 38, 6), dark(stone)) + shape(box(108, 152, 34, 38, 6), dark(stone)) \
        + shape("M44,72H156L148,158Q100,170 52,158Z", stone, inside=line("M62,92L78,98L72,110M132,140L124,126", dark(stone, .4), 4)) \
        + shape(box(62, 10, 76, 74, 14), light(stone, .12)) + top + shape(box(70, 34, 60, 22, 8), INK, 0, 0) \
        + "".join(soft(x, 45, 15, 15, glow, .9) + flat(circle(x, 45, 7), WHITE) for x in (85, 115)) + shape(box(80, 64, 40, 11, 3), INK, 0, 0) + flat("M86,64h7v6h-7ZM107,64h7v6h-7Z", WHITE) \
        + (sign or shape("M100,96L116,118L100,140L84,118Z", glow, 4.5, 5))


def armored(color, metal=STEEL, top=None):
    plume = shape("M92,24C88,-4 126,-18 166,2C178,18 172,34 160,38C154,20 130,14 108,28Z", color)
    return both(shape("M30,104Q4,118 14,152Q34,158 46,140Z", metal)) + shape("M40,92H160L152,186H48Z", metal, inside=line("M100,92V190M50,140H150", dark(metal), 4)) + paws(100, dark(metal, .3), 24, False) \
        + (top or plume) + shape("M44,94C38,40 66,20 100,20S162,40 156,94L100,112Z", light(metal, .3)) + shape("M54,62H146L140,84L106,78V100H94V78L60,84Z", INK, 0, 0) \
        + "".join(flat(circle(x, 71, 7), color) + flat(circle(x, 71, 3), WHITE) for x in (76, 124)) + shape("M66,108Q100,96 134,108C134,146 122,164 100,176C78,164 66,146 66,108Z", GOLD) + shape("M76,114Q100,106 124,114C124,140 114,154 100,163C86,154 76,140 76,114Z", "#d5f5ff", 4, 6) + line("M86,138L106,116M92,150L116,124", "#ffffff", 5)


def drowned_knight(color):
    """A page who lay in the sea: kelp in place of his plume, a starfish and shells on his armour."""
    kelp = shape("M98,30C70,34 44,10 12,30Q16,44 34,40Q20,54 26,66Q46,68 52,50Q62,62 78,50Q92,50 104,42Z", "#5a9a4a", inside=line("M96,36Q56,34 26,34M70,38Q48,46 36,58", "#2f6a3a", 4))
    shells = "".join(shape(circle(x, y, r, r * .9), "#f2e6cc", 3.5, 2) + flat(circle(x, y, r * .35), INK) for x, y, r in ((142, 42, 9), (128, 33, 6), (58, 172, 8)))
    return armored(color, "#7fb3a6", kelp) + shells + shape(star(100, 134, 25, .48), "#ff8a5a", 4, 3) + "".join(flat(circle(x, y, 2.4), WHITE) for x, y in ((100, 122), (90, 131), (110, 131), (94, 144), (106, 144)))


def iron_knight(color):
    """A guard whose helmet is a gate with battlements."""
    flag = limb("M100,20V-12", WOOD, 4, 3) + shape("M103,-13L134,-5L103,5Z", "#e8474d", 4, 2)
    battlements = shape("M48,52L44,10H64V22H76V8H94V20H106V8H124V22H136V10H156L152,52Q100,34 48,52Z", light("#7a80a2", .12))
    bars = line("M66,62V82M82,62V80M118,62V80M134,62V82", "#9aa2c4", 5)
    halberd = limb("M184,188V34", WOOD, 7, 4) + shape("M180,66C158,62 158,36 172,26L184,36L184,-6L191,36L200,48L188,62Z", STEEL, 4, 3)
    return halberd + armored(color, "#7a80a2", flag) + battlements + bars


def frog(color):
    eyes = "".join(shape(circle(x, 46, 27), color) for x in (62, 138))
    return both(shape("M44,140C6,140 4,176 14,188H60Z", dark(color, .1))) + eyes + shape("M22,112C22,66 56,50 100,50S178,66 178,112C178,160 156,188 100,188S22,160 22,112Z", color, inside=flat(circle(100, 186, 60, 52), "#f0f7c0") + "".join(flat(circle(x, y, r), dark(color), .5) for x, y, r in ((40, 108, 7), (52, 124, 5), (160, 110, 7), (150, 126, 5), (100, 62, 7)))) \
        + angry(100, 46, 18, "#ffb52e", 38, dark(color)) + maw(100, 98, 52, 38, 4) + paws(100, color, 32)


def kelp_frog(color):
    """A frog from the sea, with kelp over its eyes and a starfish on its forehead."""
    kelp = shape("M84,24C50,4 18,22 18,58C18,84 8,96 12,122Q26,116 28,98Q34,112 44,108C46,88 34,70 42,50Q58,30 84,34Z", "#b8a832", inside=line("M70,22Q34,22 30,60T24,108", "#7a7424", 4))
    return frog(color) + both(kelp) + shape(star(100, 74, 19, .46), "#ff8a5a", 4, 3) + "".join(flat(circle(x, y, 2.2), WHITE) for x, y in ((100, 66), (93, 73), (107, 73), (96, 81), (104, 81)))


def frog_mother(color):
    """A huge frog with a water lily and her two children."""
    petal = lambda turn, tone: group(shape("M0,0Q-15,-14 0,-36Q15,-14 0,0Z", tone, 4, 3), turn=turn)
    lily = "".join(petal(turn, "#ff9ac4") for turn in (-75, 75, -40, 40)) + petal(0, "#ffc4dc") + shape(circle(0, 0, 9, 7), GOLD, 4, 2)
    child = lambda x, size: group(frog(light(color)), (x, 190 - 190 * size), scale=size)
    return frog(dark(color, .12)) + group(lily, (100, 38)) + child(-12, .34) + child(150, .29)


def boar(color):
    bristles = shape("M60,40L58,12L76,28L84,4L100,24L116,4L124,28L142,12L140,40Z", "#4a7a2e")
    ears = both(shape("M46,62C16,58 10,34 16,20Q48,20 70,42Z", dark(color)))
    tusks = both(shape("M66,126C50,122 46,100 52,88C58,104 68,108 80,110Z", WHITE, 4.5, 3))
    return beast(color, bristles + ears, "#f0a58a", tusks + shape(circle(100, 98, 21, 14), "#f0a58a", 4.5, 3) + flat(circle(92, 98, 4, 6), INK) + flat(circle(108, 98, 4, 6), INK))


def fox(color):
    ears = both(shape("M42,66L26,6L84,36Z", color, inside=flat("M20,0L60,0L34,28Z", INK) + flat("M50,52L42,26L68,38Z", "#ffd9c0")))
    tail = shape("M146,184C196,184 204,130 180,88C176,116 150,120 148,148Z", color, inside=flat("M160,60H210V120Q186,128 166,112Z", "#ffe27a"))
    cheeks = both(shape("M36,96L14,118L40,118L34,136L62,128Z", WHITE, 4.5, 3))
    return tail + beast(color, ears + cheeks, WHITE, iris="#ffe04a") + group(flat("M0,-18Q9,-4 5,5Q0,8 -5,5Q-9,-4 0,-18Z", "#ffd24a"), (100, 50))


def snail(color):
    shell = shape(circle(124, 104, 62), dark(color, .15), inside=line("M124,104m-8,0a12,12 0 1 1 12,14a26,26 0 1 1 22,-30a40,40 0 1 1 -44,-26", "#ffb03a", 9)) + soft(124, 96, 50, 50, "#ffb03a", .35)
    return shell + limb("M36,112L26,66M62,112L68,62", "#ffb27a", 11) + shape("M14,130C14,104 36,98 52,102C76,104 78,134 84,150C110,160 170,150 196,184Q196,190 184,190H40C20,190 14,160 14,130Z", "#ffb27a") + angry(48, 56, 17, "#e8474d", 24, dark("#ffb27a")) + maw(46, 134, 20, 20)


def fish(color):
    return shape("M154,110L196,70Q186,110 198,158Z", dark(color)) + shape("M76,48Q100,4 142,26L134,62Z", dark(color)) + shape("M8,122C20,64 74,42 116,56C150,66 166,96 168,116C160,156 120,178 78,172C40,168 14,150 8,122Z", color, inside=flat(circle(84, 176, 66, 34), "#e4f7ff") + line("M112,80q14,22 0,48M130,86q12,18 0,36M146,94q8,12 0,24", dark(color), 4)) \
        + shape("M96,146Q108,180 134,186Q128,160 118,142Z", dark(color)) + angry(58, 90, 17, "#ffd23e", 22, dark(color)) + maw(50, 120, 36, 34, 6)


def wisp(color):
    return soft(100, 104, 98, 98, "#c9f2ff", .7) + shape("M108,6C104,36 160,56 162,112C164,162 136,188 100,188S36,162 38,112C38,84 56,74 60,48Q74,60 76,72Q100,46 108,6Z", mix(color, "#e2fbff", .7), inside=flat("M100,74C118,94 136,108 132,140C130,170 110,178 100,178S68,170 68,140C66,110 92,98 100,74Z", "#eafaff")) \
        + angry(100, 122, 17, color, 24, mix(color, "#a8e4ff", .6)) + maw(100, 146, 16, 22, 2) + sparkle(36, 50, 12) + sparkle(168, 40, 10) + group(line("M0,-16V16M-14,-8L14,8M14,-8L-14,8", "#ffffff", 4), (20, 150))


def bear(color, crest=None):
    ears = both(shape(circle(48, 42, 22), color, inside=flat(circle(48, 44, 11), dark(color))))
    honey = crest or shape("M32,60Q36,26 100,24T168,60Q160,86 152,70Q146,58 138,62Q132,84 122,66Q110,52 100,60Q92,76 84,62Q70,54 64,68Q56,90 46,70Q36,80 32,60Z", "#ffb52e")
    return beast(dark(color, .45), ears + "", "#f2d7a0", honey)


def amber_bear(color):
    """A bear with pieces of amber on its head."""
    piece = lambda x, y, turn, size: group(shape("M-14,4L-11,-26L0,-40L12,-24L14,4Z", "#ffa52e", 5 / size, 4, flat("M-11,-26L0,-40L2,-16L-4,4H-14Z", "#ffe08a", .8)), (x, y), turn, size)
    return bear(color, piece(74, 48, -24, .86) + piece(126, 48, 24, .86) + piece(100, 46, 0, 1.1))


def glass_scorpion(color):
    glints = "M46,150L56,166M56,146L62,156M124,166L142,148M14,82L10,96"
    return scorpion(mix(color, "#c4f4ff", .62)) + line(glints, "#ffffff", 5) + sparkle(176, 100, 13) + sparkle(64, 168, 9)


def smoke(color):
    """A cloud of smoke that drifts away from a spark."""
    puffs = ((100, 98, 54, 46), (46, 108, 36, 32), (154, 104, 37, 34), (70, 72, 33, 31), (128, 70, 36, 34))
    body = mix(color, "#77738a", .75)
    tail = "M58,120Q70,152 104,152Q132,154 122,170Q112,180 92,174Q96,192 122,189Q150,184 148,158Q146,138 150,118Z"
    outline = tail + "".join(circle(*puff) for puff in puffs)
    curls = "M60,34Q48,22 58,12Q70,4 74,16M98,28Q88,10 104,0Q120,-6 122,8M146,30Q140,16 154,10"
    return soft(100, 178, 50, 24, "#ff9a3e", .9) + line(curls, INK, 14) + line(curls, light(body, .3), 6) + line(outline, INK, 10) + flat(tail, dark(body, .25)) + flat(outline.removeprefix(tail), dark(body, .25)) + "".join(flat(circle(x - 4, y - 5, rx - 4, ry - 4), body) for x, y, rx, ry in puffs) \
        + "".join(line(f"M{x - rx * .6:g},{y - ry * .3:g}Q{x - rx * .4:g},{y - ry * .75:g} {x},{y - ry * .72:g}", light(body, .4), 5) for x, y, rx, ry in puffs[1:]) + angry(100, 92, 18, "#ff9a3e", 25, dark(body)) + maw(100, 118, 24, 24, 3) \
        + "".join(flat(circle(x, y, r), "#ffb03a") for x, y, r in ((76, 184, 4), (64, 172, 3), (158, 178, 3.5)))


def scorpion(color):
    tail = limb("M146,152C196,146 196,72 150,44", color, 21) + line("M172,138l12,8M182,110l16,0M176,76l14,-8", INK, 4) + shape("M156,58C134,64 110,50 106,24Q128,20 150,26Q168,40 156,58Z", dark(color)) + shape("M112,36L84,54L104,18Z", "#8a3a5a", 4.5, 3)
    claw = limb("M52,138L22,118", color, 12) + shape("M30,120C4,118 -4,88 16,66L22,88L36,70C52,90 46,116 30,120Z", color)
    return tail + both("".join(limb(f"M60,{y}L{x},{y + 8}L{x - 4},190", dark(color), 6, 4) for y, x in ((154, 32), (164, 46)))) + claw + mirrored(claw, 92) + shape("M36,142C36,104 62,90 94,90S152,104 152,142C152,174 126,186 94,186S36,174 36,142Z", color, inside=line("M40,158Q94,176 150,158M46,172Q94,188 142,172", dark(color), 4)) + angry(94, 122, 17, "#ff5a4a", 23, dark(color)) + maw(94, 144, 24, 20)


def moth(color):
    wing = shape("M78,96C60,40 26,22 4,30C-4,66 8,112 44,118C20,128 18,158 34,178C62,176 82,146 84,120Z", color, inside=shape(circle(36, 66, 17), "#ffe08a", 4, 0) + flat(circle(36, 66, 8), INK) + shape(circle(48, 148, 11), "#ffe08a", 3, 0))
    return both(wing) + both(line("M90,58C84,30 66,22 56,30M78,36l-8,-12M70,32l-12,-6", INK, 5)) + shape("M68,98C68,66 80,52 100,52S132,66 132,98C132,150 118,188 100,188S68,150 68,98Z", "#efe4ff", inside=line("M70,130H130M74,148H126M80,166H120", "#a98ad0", 7)) + angry(100, 86, 15, "#ff5a9e", 19, "#c9b0ea") + maw(100, 106, 14, 15)


def ash_moth(color):
    """A moth that came too near to the fire: its wings still glow where they burn."""
    burnt = "".join(line(path, "#ff6a2e", 8) + line(path, "#ffd24a", 3.5) for path in ("M10,38L16,52L8,64L16,78", "M20,140L30,152L24,164L36,172", "M62,42L56,54L66,62"))
    return moth(mix(color, "#5a5260", .7)) + both(burnt + flame(54, 22, .34))


def gilded_bat(color):
    """A bat who has become rich."""
    hat = shape("M80,38V6Q100,0 120,6V38Z", "#33273f", inside=line("M78,30H122", "#e8474d", 9)) + shape("M66,38Q100,24 134,38Q134,47 126,46Q100,38 74,46Q66,47 66,38Z", "#33273f", 4.5, 3)
    monocle = line("M146,92Q158,120 136,150", INK, 5) + line("M146,92Q158,120 136,150", WHITE, 2) + line(circle(125, 88, 25), INK, 10) + line(circle(125, 88, 25), "#fff0b0", 5)
    return bat(color, hat + monocle)


def candle(color):
    return soft(100, 34, 62, 54, "#c9a0ff", .9) + group(shape("M0,-40C16,-20 26,-6 20,10Q12,24 0,24Q-14,24 -20,8C-26,-10 -6,-18 0,-40Z", color) + flat("M0,-12Q10,4 6,12Q0,18 -6,12Q-10,4 0,-12Z", WHITE), (100, 44)) + both(shape("M56,120Q22,112 18,138Q34,150 58,142Z", "#efe8d8")) \
        + shape("M52,84Q60,66 100,66T148,84V182H52Z", "#efe8d8", inside=flat("M50,60H150V92Q144,118 134,94Q124,86 118,100Q112,130 102,98Q92,86 84,96Q74,112 68,92Q56,90 50,110Z", WHITE)) + angry(100, 118, 17, color, 23) + maw(100, 142, 20, 22) + shape(box(34, 176, 132, 14, 7), GOLD)


def snout(color, iris, tongue="#ff7a8a"):
    """The head of a dragon, which looks to the left."""
    jaw = shape("M30,84L96,92L112,74L112,92C104,114 60,116 42,106C32,100 28,92 30,84Z", color, inside=flat("M26,78L100,84L96,99Q60,106 40,97Z", "#5c1230") + flat("M50,100Q70,90 92,98Q70,106 50,100Z", tongue))
    teeth = "".join(shape(polygon((x - 6, 79), (x + 6, 80), (x, 94)), WHITE, 2.5, 0) for x in (30, 46, 62, 78))
    skull = shape("M126,60C130,30 108,10 82,14C64,16 58,28 52,40C32,40 8,46 8,66C8,80 20,84 34,83L96,88C114,88 124,78 126,60Z", color, inside=flat("M0,66Q36,62 62,74T120,84L60,100H0Z", light(color), .6))
    return jaw + teeth + skull + angry(84, 44, 16, iris, 20, dark(color)) + flat(circle(22, 58, 4), INK)


def drake(color):
    wing = shape("M96,112C100,70 124,30 196,2C190,24 200,44 208,66Q190,62 182,82Q166,80 160,102Q144,100 132,124Z", "#ffa03e", inside=line("M102,104L190,10M108,108L200,66M116,112L178,84", INK, 4))
    tail = limb("M136,172C184,188 206,160 186,130", color, 14) + flame(184, 108, .56)
    crest = "".join(shape(polygon((x, y), (x + 18, y - 5), (x + 6, y + 16)), "#ffa03e", 4, 2) for x, y in ((116, 84), (130, 106), (140, 128)))
    horns = shape("M116,26C128,8 146,2 160,6C150,16 146,32 130,46Z", "#fbeccb", 5, 3) + shape("M92,16C98,0 112,-8 126,-8C118,2 118,14 110,24Z", "#fbeccb", 5, 3)
    body = shape("M64,188C50,150 66,128 78,104C82,86 116,84 124,104C146,128 160,156 150,188Z", color, inside=flat("M58,190C54,150 76,130 80,90L102,90C112,130 118,160 112,190Z", "#ffe2a0") + line("M76,116H108M70,134H112M64,152H116M62,170H116", "#e0a860", 4))
    claws = "M92,144l-8,-3M90,149l-9,2M93,154l-7,6"
    arm = limb("M124,126Q118,150 96,148", color, 11) + line(claws, INK, 7) + line(claws, WHITE, 2.5)
    return group(wing, (-8, -6), around=(96, 112), scale=(-.86, .98)) + tail + wing + crest + horns + snout(color, "#ffc22e") + body + arm + paws(104, color, 34)


def tyrant(color):
    """A giant lizard of ash with a great jaw, small arms and embers inside."""
    ember = lambda path, width=4: line(path, "#e8571e", width + 3) + line(path, "#ffd24a", width)
    tail = shape("M140,176C176,186 196,160 188,118L200,124L184,92L168,116L178,120C176,146 158,150 138,144Z", color)
    body = shape("M44,188C34,140 54,112 100,112S166,140 156,188Z", color, inside=ember("M100,136L88,152L102,164L92,186M88,152L70,158M102,164L126,160"))
    spikes = shape("M34,56L14,24L46,28L52,0L78,16L100,-8L122,16L148,0L154,28L186,24L166,56Z", "#4a3f52")
    head = shape("M56,18Q100,4 144,18L158,58C188,70 194,122 164,136Q100,148 36,136C6,122 12,70 42,58Z", color, inside=ember("M24,92L38,100L34,114M176,92L162,100L166,114M90,14L100,26L96,38"))
    return soft(100, 40, 100, 60, "#ff9a3e", .6) + tail + body + paws(100, color, 38) + both(limb("M58,144L38,152L40,164", color, 9, 4)) + spikes + head + angry(100, 52, 17, "#ffd24a", 27, dark(color)) \
        + flat(circle(90, 76, 4), INK) + flat(circle(110, 76, 4), INK) + maw(100, 88, 60, 42, 7, "#ffb03a") + both(shape("M52,130Q42,116 50,98Q58,112 70,122Z", WHITE, 4, 2))


def crowned(y=40, s=1.0, x=100):
    return group(shape("M-38,12L-46,-24L-22,-8L0,-36L22,-8L46,-24L38,12Q0,4 -38,12Z", GOLD) + "".join(shape(circle(a, b, 5), c, 3, 0) for a, b, c in ((-46, -26, "#e8474d"), (0, -38, "#3f8ff2"), (46, -26, "#e8474d"))), (x, y), scale=s)


def walrus(color):
    flipper = shape("M48,124C16,128 2,158 6,186Q34,188 58,164Z", dark(color, .1))
    body = shape("M36,188C26,130 34,44 100,44S174,130 164,188Z", color, inside=flat(circle(100, 190, 46, 40), light(color, .45)))
    tusk = shape("M70,124L90,128Q88,160 74,176Q66,154 70,124Z", WHITE, 4.5, 4)
    muzzle = shape("M52,112C52,92 78,88 100,96C122,88 148,92 148,112C148,134 118,138 100,126C82,138 52,134 52,112Z", light(color, .5), 5, 4) + both("".join(flat(circle(x, y, 3), INK) for x, y in ((68, 108), (80, 106), (74, 117)))) + flat(circle(100, 96, 12, 8), INK)
    trident = limb("M182,186V60", GOLD, 7, 4) + shape("M178,62V18L182,8L186,18V48H196V26L202,20V60H162V20L168,26V48H178Z", GOLD, 4, 3)
    return both(flipper) + body + both(tusk) + angry(100, 78, 16, "#ffd23e", 26, dark(color)) + muzzle + crowned(42, .95) + trident


def octopus(color):
    """An old sailor with eight arms, and a ninth one of wood."""
    arm = lambda path: limb(path, color, 15) + group(line(path, light(color, .62), 5.5).replace("/>", ' stroke-dasharray="0 11"/>'), (1, 4))
    arms = "".join(arm(path) for path in ("M64,122C30,124 -6,104 2,72C8,52 32,60 24,78", "M60,134C28,148 0,146 -4,122", "M66,144C52,172 20,178 4,162", "M80,150C76,178 58,186 34,182"))
    peg = limb("M100,150V164", color, 15) + shape("M94,174H106L104,191H96Z", WOOD, 4, 2) + shape("M87,160H113L109,177H91Z", GOLD, 4, 2)
    head = shape("M98,-2C146,-4 176,34 162,78C158,92 150,104 150,118C150,144 128,156 100,156S50,144 50,118C50,104 42,92 38,78C26,34 50,0 98,-2Z", color,
                 inside="".join(flat(circle(x, y, r), dark(color), .45) for x, y, r in ((54, 52, 9), (68, 36, 6), (52, 70, 5), (150, 62, 7))))
    moustache = shape("M58,118Q78,104 100,115Q122,104 142,118Q154,134 136,141Q118,140 100,128Q82,140 64,141Q46,134 58,118Z", WHITE, 4.5, 4)
    hat = shape("M-34,4C-28,-32 28,-32 34,4Q0,-8 -34,4Z", "#3a3350", inside=flat(star(0, -11, 10), GOLD)) + shape("M-52,-6Q-40,8 -24,2Q0,-6 24,2Q40,8 52,-6Q56,18 32,18Q0,4 -32,18Q-56,18 -52,-6Z", "#3a3350", 5, 4, line("M-48,4Q-36,16 -22,10Q0,2 22,10Q36,16 48,4", GOLD, 4))
    return group(both(arms) + peg + head + maw(100, 124, 22, 24, 4) + angry(100, 90, 20, "#ffd23e", 27, dark(color)) + moustache + group(hat, (118, 12), 14), around=(100, 190), scale=.95)


def wyrm(color):
    """A dragon that is a root, with leaves as its crest."""
    wood, bark = "#a06d42", "#8a5a36"
    leaf = lambda x, y, turn, s=1: group(shape("M0,0Q-19,-18 0,-44Q19,-18 0,0Z", color, 5 / s, 3), (x, y), turn, s)
    tail = limb("M26,160C10,148 6,136 12,120", bark, 10) + leaf(12, 118, -8, .7) + limb("M26,160C60,176 150,176 176,156C190,136 160,122 130,132", bark, 30)
    neck = leaf(132, 82, 36) + leaf(148, 100, 62) + leaf(152, 124, 88, .9) + limb("M48,156C90,168 150,150 142,110C138,92 124,84 104,78", wood, 30)
    rings = line("M112,174l1,10M148,166l5,12M174,147l12,4M124,112l17,-5M122,134l15,7M100,144l6,14M76,149l1,14", "#6d4427", 4)
    return tail + neck + rings + leaf(96, 24, 8, .8) + leaf(117, 32, 34, .85) + leaf(76, 22, -18, .75) + snout(wood, "#9fe04a", "#9fe04a")


def countess(color):
    return shape("M30,188C20,130 8,96 18,58Q60,84 100,84T182,58C192,96 180,130 170,188Z", dark(color, .45), inside=flat("M60,84H140L150,190H50Z", "#b0304f")) + shape("M64,188C66,150 74,124 100,124S134,150 136,188Z", color) + shape("M48,74C40,20 70,6 100,6S160,20 152,74L146,112H54Z", "#33273f") + shape("M56,72C56,40 76,30 100,30S144,40 144,72C144,106 124,122 100,122S56,106 56,72Z", "#e9e4f7") \
        + flat("M54,70Q56,26 100,24T146,70L128,46L100,58L72,46Z", "#33273f") + angry(100, 76, 15, "#ff3e5e", 20, "#8a5ab0") + shape("M86,98Q100,92 114,98Q108,110 100,110Q92,110 86,98Z", "#c2203f", 4, 0) + flat("M91,99h6l-3,10ZM103,99h6l-3,10Z", WHITE) + crowned(20, .62) + shape(circle(100, 140, 9), "#ff3e5e", 4, 2)


def blob(color):
    return shape("M112,6C112,40 156,60 168,128C172,150 190,160 190,176Q190,190 176,190H24Q10,190 10,176C10,160 28,150 32,128C42,66 100,50 112,6Z", color, inside=flat(circle(60, 150, 8), light(color), .6) + flat(circle(150, 140, 11), light(color), .6)) + shape(circle(100, 92, 30), WHITE) + flat(circle(100, 96, 16), "#2fb8a8") + flat(circle(100, 96, 8), INK) + flat(circle(92, 86, 6), "#ffffff") + maw(100, 136, 26, 24)


def king(color):
    """An old king who hasn't slept for a long time."""
    cloak = shape("M14,188C8,134 40,102 100,102S192,134 186,188Z", color, inside=flat("M78,96H122L134,192H66Z", WHITE) + "".join(flat(circle(x, y, 3, 5), INK) for x, y in ((78, 150), (122, 150), (74, 176), (126, 176))))
    beard = shape("M54,84Q64,104 82,100Q100,92 118,100Q136,104 146,84C156,136 128,166 100,182C72,166 44,136 54,84Z", WHITE, inside=line("M82,132Q86,148 96,164M118,132Q114,148 104,164", dark(WHITE, .2), 4))
    moon = limb("M176,188V70", GOLD, 7, 4) + shape("M184,22A26,26 0 1 0 200,62A21,21 0 0 1 184,22Z", "#e9d8ff", 5, 4)
    return cloak + moon + shape("M50,72C50,36 70,24 100,24S150,36 150,72C150,108 126,122 100,122S50,108 50,72Z", "#b9c6ea") + beard + both(flat(circle(77, 80, 19, 16), "#5a4a9e", .75)) \
        + angry(100, 70, 17, "#ff5a5a", 23, "#8a9acb") + shape(circle(100, 90, 8, 7), "#a4b2dc", 4, 2) + maw(100, 108, 17, 18) + crowned(33, .98)


def barricade(_):
    return "".join(shape(f"M{x},188V{40 + k}L{x + 18},{16 + k}L{x + 36},{40 + k}V188Z", "#9a6238" if i % 2 else "#b0733f", inside=line(f"M{x + 12},70V100M{x + 24},120V160", "#6d4427", 3)) for i, (x, k) in enumerate(((8, 12), (46, 0), (84, 8), (122, 0), (158, 12)))) \
        + shape(polygon((2, 82), (198, 70), (198, 94), (2, 106)), "#8a5430") + shape(polygon((2, 138), (198, 150), (198, 172), (2, 160)), "#8a5430") + "".join(shape(circle(x, y, 5), STEEL, 3, 0) for x, y in ((26, 92), (64, 90), (102, 88), (140, 86), (176, 84), (26, 150), (102, 155), (176, 161)))


def ice_block(_):
    return soft(100, 110, 100, 96, "#bfeaff", .6) + shape("M20,60L64,22L150,16L184,58L190,180L150,190H36L12,172Z", "#8fd8ff", inside=flat("M20,60L64,22L150,16L184,58L120,74Z", "#dcf6ff") + flat("M120,74L184,58L190,180L132,190Z", "#5fb4ec") + line("M40,92L60,130M48,86L80,148M142,110L160,146", "#ffffff", 6)) + sparkle(52, 46, 14) + sparkle(168, 92, 10)


def king_crab(color):
    return both("".join(limb(f"M54,{y}L{x},{y + 6}L{x - 4},188", dark(color), 8, 4) for y, x in ((140, 18), (154, 34)))) + both(limb("M50,116L26,92", color, 13) + shape("M34,94C4,96 -6,60 14,34L22,60L40,40C58,62 52,90 34,94Z", color)) + shape("M28,132C28,92 60,76 100,76S172,92 172,132C172,168 140,184 100,184S28,168 28,132Z", color) + angry(100, 104, 20, "#ffd23e", 28, dark(color)) + maw(100, 132, 34, 30, 4)


def sleeper():
    """A ghost with a nightcap, which screens show while the game can't be played."""
    lids = "".join(clipped(flat(circle(x, 96, 17, 19), WHITE) + flat(circle(x, 102, 11, 12), "#2b3f8e") + flat(circle(x - 4, 99, 4), "#ffffff") + flat(box(x - 20, 70, 40, 25), "#8fc6f5"), circle(x, 96, 17, 19))
                   + line(circle(x, 96, 17, 19), INK, 5) + line(f"M{x - 17},95H{x + 17}", INK, 5) for x in (76, 124))
    body = shape("M40,88Q42,40 100,38T160,88L162,106Q178,92 190,102Q196,116 166,134L170,176Q158,190 146,176Q132,192 118,178Q100,194 84,178Q68,192 56,176Q44,190 32,176L36,134Q4,116 10,102Q22,92 38,106Z", "#bfe4ff")
    cap = shape("M42,62Q52,10 104,8Q160,10 184,66L168,74Q150,52 150,58Q100,40 42,62Z", "#3f8ff2", inside="".join(line(f"M{x},0Q{x + 10},30 {x + 2},70", "#e6f2ff", 9) for x in (66, 98, 130)))
    rim = shape("M38,56Q100,32 158,56Q166,62 160,74Q100,52 40,74Q32,64 38,56Z", WHITE, 5, 3)
    return soft(100, 186, 80, 14, "#10123a", .6) + body + lids + "".join(flat(circle(x, 122, 9, 6), "#ff9ab8", .8) for x in (54, 146)) \
        + shape(circle(100, 134, 13, 16), "#5c1230", 5, 0, flat(circle(100, 146, 9, 7), "#ff7a8a")) + cap + rim + shape(circle(182, 74, 12), WHITE, 5, 3)


KINDS = {"wolf": wolf, "beetle": beetle, "mushroom": mushroom, "imp": imp, "bat": bat, "armored": armored, "frog": frog, "frog_mother": frog_mother, "boar": boar,
         "fox": fox, "snail": snail, "fish": fish, "wisp": wisp, "bear": bear, "scorpion": scorpion, "moth": moth, "candle": candle, "walrus": walrus, "octopus": octopus,
         "tyrant": tyrant, "sleepless_king": king, "wyrm": wyrm, "countess": countess, "blob": blob, "crab": king_crab, "barricade": barricade, "ice_block": ice_block,
         "bird": lambda color: bird(color, extra=shape(circle(148, 152, 13), GOLD, 4, 3) + line("M148,145V159", dark(GOLD), 4)),
         "gull": lambda color: bird(color, "M46,120C22,100 4,70 -10,26C22,30 54,56 62,92Z"),
         "old_wolf": old_wolf, "drake": drake,
         "hound": hound, "kelp_frog": kelp_frog, "amber_bear": amber_bear, "glass_scorpion": glass_scorpion, "smoke": smoke, "ash_moth": ash_moth, "gilded_bat": gilded_bat,
         "drowned_knight": drowned_knight, "iron_knight": iron_knight,
         "ice_golem": lambda color: golem(color, "#9fd4f5", "#e9fbff", shape("M58,26L66,2L80,18L98,-6L118,16L136,2L142,26Z", "#d5f3ff")),
         "brass_golem": lambda color: golem(color, "#d99a34", "#ff7a3e", shape(box(56, 8, 88, 13, 5), "#8a5430", 4.5, 3) + shape(box(90, -4, 20, 14, 3), "#8a5430", 4.5, 2), shape(circle(100, 118, 23), "#8a5430", 4.5, 3) + shape(around(100, 118, 8, 18, 12), GOLD, 3, 2) + flat(circle(100, 118, 5), INK)),
         "golem": lambda color: golem(color, mix(color, "#8a7a6a", .4), "#7fe0ff", shape("M58,28Q52,4 78,8Q100,-6 120,8Q148,2 142,28Q132,40 124,28Q112,42 100,28Q84,40 76,28Q66,40 58,28Z", "#6cbf4a"))}

LOOKS = {"grey_wolf": "wolf", "fire_beetle": "beetle", "spore_cap": "mushroom", "ash_imp": "imp", "cave_bat": "bat", "gold_magpie": "bird", "ice_warden": "ice_golem",
         "mirror_knight": "armored", "old_fang": "old_wolf", "bog_mother": "frog_mother", "cinder_drake": "drake", "marsh_frog": "frog", "thorn_boar": "boar",
         "ember_fox": "fox", "lava_snail": "snail", "river_pike": "fish", "frost_wisp": "wisp", "honey_bear": "bear", "sand_scorpion": "scorpion", "dusk_moth": "moth",
         "grave_candle": "candle", "tide_king": "walrus", "brass_giant": "brass_golem", "root_wyrm": "wyrm", "pale_countess": "countess",
         "barricade": "barricade", "ice_block": "ice_block",
         "salt_crab": "crab", "storm_gull": "gull", "kelp_frog": "kelp_frog", "drowned_page": "drowned_knight", "ash_moth": "ash_moth", "glass_scorpion": "glass_scorpion",
         "amber_bear": "amber_bear", "smoke_wisp": "smoke", "moss_sentry": "golem", "gilded_bat": "gilded_bat", "grave_hound": "hound", "gate_guard": "iron_knight",
         "old_ninearms": "octopus", "ash_tyrant": "tyrant", "sleepless_king": "sleepless_king"}
COLORS = {"grey_wolf": "#8b9cc0", "thorn_boar": "#8a6a4a", "storm_gull": "#dfe9f5", "drowned_page": "#6f8f96", "ash_tyrant": "#8d8490", "kelp_frog": "#2a9c8c", "amber_bear": "#e8702a"}


def creature(name, number, color):
    """Returns the drawing of an enemy. An enemy that isn't in LOOKS gets a common kind, always the same one."""
    common = ("blob", "golem", "crab", "imp", "bat", "mushroom")
    return KINDS[LOOKS.get(name, common[number % len(common)])](COLORS.get(name, ELEMENTS[color]))
