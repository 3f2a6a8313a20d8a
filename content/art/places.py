"""Backgrounds of 540 x 1170 and banners of 600 x 240. What matters stands in the middle: screens of
other shapes cut the edges off."""

import random

from art.creatures import creature
from art.heroes import emblem, hero
from art.svg import *
from art.things import THINGS

SIZE = (540, 1170)
ALL = box(0, 0, *SIZE)
LINE = 3.0  # thinner than around figures, so that these stand out


def scattered(seed, count, draw):
    """The same places with each build."""
    dice = random.Random(seed)
    return "".join(draw(dice) for _ in range(count))


def cloud(x, y, s, color="#ffffff", alpha=.9):
    return group(flat("M-60,14Q-80,14 -78,-2Q-74,-16 -54,-14Q-46,-38 -20,-32Q0,-52 24,-34Q50,-38 54,-14Q78,-16 78,2Q78,14 60,14Z", color)
                 + flat("M-60,14Q-80,14 -78,-2Q-40,8 0,2T78,2Q78,14 60,14Z", "#5a4a9a", .14), (x, y), scale=s, alpha=alpha)


def stars(seed, count, bottom=600):
    return scattered(seed, count, lambda d: flat(circle(d.uniform(0, 540), d.uniform(0, bottom), d.choice((1, 1.5, 2.4))), "#ffffff", round(d.uniform(.4, 1), 2))) \
        + scattered(seed + 1, count // 12, lambda d: sparkle(d.uniform(0, 540), d.uniform(0, bottom), d.uniform(5, 10)))


def hill(y, color, bend=30, shift=0.0, bottom=1170):
    top = " ".join(f"{x},{y + bend * math.sin(x / 90 + shift):.1f}" for x in range(0, 560, 20))
    return sky(f"M0,{bottom}L{top}L560,{bottom}Z", light(color, .18), dark(color, .12))


def mountains(y, color, seed, snow="#ffffff", high=150):
    def peak(d):
        x, h, w = d.uniform(-20, 560), d.uniform(.5, 1) * high, d.uniform(70, 120)
        return flat(polygon((x - w, y), (x, y - h), (x + w, y)), color) + flat(polygon((x, y - h), (x + w, y), (x + w * .2, y)), dark(color, .3), .6) \
            + flat(polygon((x, y - h), (x + w * .32, y - h * .68), (x + w * .1, y - h * .74), (x - w * .05, y - h * .6), (x - w * .32, y - h * .68)), snow, .95)
    return scattered(seed, 8, peak)


def tree(x, y, s, color="#4a9c3e", trunk="#7a4a2c"):
    return group(shape("M-7,0L-5,-40H5L7,0Z", trunk, LINE, 2) + shape("M-38,-42Q-52,-66 -28,-78Q-26,-110 2,-108Q30,-110 30,-80Q52,-68 38,-44Q16,-30 0,-38Q-18,-28 -38,-42Z", color, LINE, 6), (x, y), scale=s)


def pine(x, y, s, color="#2f6b4a"):
    return group(flat("M-5,0V-14H5V0Z", "#5b3a2a") + "".join(shape(f"M{-w},{b}L0,{b - 44}L{w},{b}Q0,{b + 8} {-w},{b}Z", color, LINE * .8, 3) for w, b in ((30, -10), (24, -34), (17, -56))), (x, y), scale=s)


def grass(seed, y0, y1, color, flowers=()):
    tufts = scattered(seed, 60, lambda d: (lambda x, y: line(f"M{x - 5:.0f},{y - 7:.0f}L{x:.0f},{y:.0f}L{x + 4:.0f},{y - 9:.0f}", color, 2.4, .7))(d.uniform(0, 540), d.uniform(y0, y1)))
    return tufts + (scattered(seed + 5, 30, lambda d: flat(circle(d.uniform(0, 540), d.uniform(y0, y1), d.uniform(2, 4)), d.choice(flowers))) if flowers else "")


def tent(x, y, s, color):
    stripes = "".join(flat(polygon((0, -150), (a, -62), (a + 16, -62)), color) + flat(polygon((a, -62), (a * 1.06, 0), ((a + 16) * 1.06, 0), (a + 16, -62)), color) for a in range(-72, 72, 32))
    return group(line("M0,-146V-184", INK, 5) + shape("M2,-184L32,-174L2,-163Z", GOLD, LINE, 2) + shape("M-76,0L-72,-62Q-20,-92 0,-150Q20,-92 72,-62L76,0Z", "#fff0d4", LINE, 6, stripes)
                 + line("M-72,-62" + "".join("q6,14 12,0" for _ in range(12)), INK, 3) + shape("M-18,0Q-12,-30 0,-52Q12,-30 18,0Z", "#4a2a3a", LINE, 0), (x, y), scale=s)


def castle(x, y, s, wall, roof, lit="#ffe08a"):
    towers = ""
    for a, w, h in ((-74, 26, 74), (-42, 30, 110), (0, 38, 150), (42, 30, 120), (74, 26, 82)):
        towers += shape(box(a - w / 2, -h, w, h, 1), wall, LINE, 4) + shape(polygon((a - w * .72, -h), (a, -h - w * 1.7), (a + w * .72, -h)), roof, LINE, 4) + flat(box(a - 4, -h + 16, 8, 14, 4), lit)
    return group(towers + shape(box(-80, -50, 160, 50, 1), light(wall, .1), LINE, 4) + shape("M-15,0V-20Q0,-40 15,-20V0Z", "#4a2a3a", LINE, 0), (x, y), scale=s)


def sun(x, y, r, color="#fff3b0"):
    return soft(x, y, r * 4, r * 4, color, .8) + flat(circle(x, y, r), color)


def rays(x, y, color, alpha=.13):
    return "".join(flat(polygon((x, y), (round(x + 1400 * math.cos(math.radians(a)), 1), round(y + 1400 * math.sin(math.radians(a)), 1)), (round(x + 1400 * math.cos(math.radians(a + 9)), 1), round(y + 1400 * math.sin(math.radians(a + 9)), 1))), color, alpha) for a in range(0, 360, 20))


def fire(x, y, s):
    return soft(x, y - 20 * s, 130 * s, 100 * s, "#ffb03a", .55) + group(limb("M-34,4L34,-8", "#7a4a2c", 11, 3) + limb("M-34,-8L34,4", "#8a5430", 11, 3)
                                                                     + shape("M0,-84C20,-52 36,-38 30,-16Q20,2 0,2Q-22,2 -30,-18C-34,-38 -14,-46 -12,-62Q-4,-56 0,-84Z", "#ff7a2e", LINE, 5) + flat("M0,-44Q18,-22 12,-8Q6,0 0,0Q-8,0 -13,-10Q-14,-24 0,-44Z", "#ffe27a")
                                                                     + "".join(shape(circle(a, 10, 9, 7), "#8d97b3", LINE, 2) for a in (-44, -26, -8, 10, 28, 45)), (x, y), scale=s)


def below_board(color):
    """The quiet ground under the board of a battle."""
    earth = sky("M0,500" + "".join("q9,16 18,0" for _ in range(30)) + "V1170H0Z", dark(color, .6), "#1e1a38", "#171430")
    return earth + scattered(9, 26, lambda d: flat(circle(d.uniform(0, 540), d.uniform(530, 640), d.uniform(5, 14), d.uniform(4, 8)), light(color, .2), .22))


def home(hour="evening"):
    tones = {"evening": ("#5c4a9e", "#d9709a", "#ffb07a", "#ffe0a0", "#6fa84c", "#8d6aae"), "day": ("#3f8fe8", "#8fd0ff", "#d9f4ff", "#f4fff0", "#62b84a", "#8fa8d8"),
             "night": ("#141a48", "#2b3a7e", "#4a5aa8", "#6a78c0", "#2f6a5a", "#3a4a8a")}[hour]
    light_of = {"evening": sun(150, 420, 40), "day": sun(130, 190, 46), "night": sun(140, 180, 44, "#e9efff") + stars(3, 120, 460)}[hour]
    return sky(ALL, *tones[:4], tones[3]) + (rays(150, 420, "#ffffff", .08) if hour != "night" else "") + light_of + cloud(130, 110, 1, alpha=.5) + cloud(420, 170, 1.25, alpha=.6) + cloud(90, 250, .9, alpha=.45) + cloud(300, 290, .7, alpha=.4) \
        + mountains(545, tones[5], 4, high=130) + castle(390, 545, .78, mix("#b9a6d8", tones[5], .35), "#7a55b8") + "".join(pine(x, 560 + x % 7, .6 + x % 5 * .08, dark(tones[4], .35)) for x in range(130, 350, 26)) + hill(560, tones[4], 12) + hill(640, dark(tones[4], .06), 18, 2) \
        + grass(21, 660, 1150, dark(tones[4], .4), ("#fff3d0", "#ffb0c8", "#ffe27a")) + tent(86, 630, 1, "#e0505a") + tent(466, 628, .92, "#3f7fd8") + tent(296, 598, .42, "#4a9c5e") \
        + limb("M190,620V390", "#7a4a2c", 6, 3) + shape("M166,396H214V480L190,460L166,480Z", "#8a55d8", LINE, 4) + flat(star(190, 426, 13), "#ffe27a") + fire(266, 900, .82) + limb("M130,900H190", "#8a5430", 18, 3) \
        + group(THINGS["barrel"], (378, 852), scale=.58) + group(THINGS["defence"], (336, 862), scale=.5) + "".join(shape(f"M{x},1180Q{x - 20},1090 {x + 40},1080Q{x + 80},1030 {x + 120},1080Q{x + 180},1090 {x + 160},1180Z", dark(tones[4], .45), LINE, 10) for x in (-70, 430)) \
        + (flat(ALL, "#1a1a58", .3) + fire(266, 900, .82) if hour == "night" else "")


def forest():
    return sky(ALL, "#3f95ee", "#a5dcff", "#e9faff", "#e9faff") + sun(120, 160, 34) + cloud(110, 60, .9) + cloud(400, 120, 1.2) + cloud(240, 190, .7) + mountains(345, "#8fa8d8", 7, high=130) + castle(430, 345, .48, "#f2e6e6", "#e0606a") \
        + "".join(pine(x, 352, .55, "#5a9a6a") for x in range(10, 540, 30)) + hill(350, "#7ccf54", 8) + flat("M210,520Q300,440 250,400Q230,376 262,362L286,362Q270,380 300,400Q380,450 350,520Z", "#f2dfa0", .9) \
        + "".join(tree(x, y, s) for x, y, s in ((36, 392, .95), (96, 376, .66), (452, 378, .7), (512, 396, 1))) + hill(440, "#5cb844", 7, 1) + grass(2, 400, 500, "#3f8a36", ("#ffffff", "#ffe27a", "#ffb0c8")) + below_board("#6a4a3a")


def marsh():
    bare = lambda x, s, m: group(line("M0,0Q4,-60 0,-110M0,-60Q-34,-80 -44,-124M-26,-86L-56,-92M0,-84Q26,-100 40,-146M20,-108L50,-114M0,-110L-14,-160M0,-110L16,-158", "#24403e", 13), (x, 440), scale=(s * m, s))
    reed = lambda x, y: line(f"M{x},{y}L{x + 3},{y - 58}", "#4f7a4a", 4) + line(f"M{x + 3},{y - 50}V{y - 70}", "#7a4a30", 10)
    return sky(ALL, "#2f5f5f", "#5f9a84", "#b5cf9a", "#8fb890") + sun(150, 185, 36, "#fff8cf") + cloud(400, 130, 1.1, "#8fb8a8", .5) + cloud(180, 70, 1, "#8fb8a8", .35) + hill(330, "#5f9080", 12) + hill(372, "#47776a", 10, 2) + flat(circle(260, 410, 190, 20), "#a8d8c0", .7) + flat(circle(300, 404, 90, 7), "#e4ffe8", .7) \
        + bare(66, 1.25, 1) + bare(486, 1.5, -1) + hill(452, "#4c7a3e", 9, 1) + "".join(reed(x, 500) for x in (14, 30, 48, 470, 492, 512, 530)) + "".join(group(shape("M-6,0L-5,-20H5L6,0Z", "#f4e8d0", LINE, 2) + shape("M-22,-18Q-18,-42 0,-42T22,-18Q0,-10 -22,-18Z", "#a55ad0", LINE, 3) + flat(circle(-6, -28, 4), WHITE), (x, 494), scale=s) for x, s in ((100, 1), (128, .7), (420, 1))) \
        + scattered(4, 22, lambda d: (lambda x, y: soft(x, y, 12, 12, "#eaff8a", .9) + flat(circle(x, y, 2.2), "#ffffd0"))(d.uniform(20, 520), d.uniform(280, 480))) + below_board("#3a4a44")


def mountain():
    return sky(ALL, "#4a62b8", "#93b2ec", "#e3ecff", "#e3ecff") + sun(400, 140, 34, "#ffffff") + cloud(120, 90, 1.1) + cloud(420, 220, .9) + mountains(380, "#7f8fc4", 12, high=280) + mountains(420, "#66749e", 15, high=170) + "".join(pine(x, 438 + x % 9, .8, "#4a7a86") for x in (10, 44, 84, 450, 490, 526)) \
        + hill(436, "#e6eefc", 10) + "".join(shape(f"M{x},500L{x + 12},{460}L{x + 44},452L{x + 66},500Z", "#8d97b3", LINE, 5) for x in (40, 420)) + scattered(8, 70, lambda d: flat(circle(d.uniform(0, 540), d.uniform(0, 500), d.uniform(1.5, 4)), "#ffffff", .85)) + below_board("#4a5068")


def desert():
    return sky(ALL, "#f08a4a", "#ffc46a", "#fff0c0", "#fff0c0") + sun(280, 240, 50) + hill(380, "#f0b45a", 24) + "".join(shape(polygon((x, 410), (x + w, 410 - w * .8), (x + 2 * w, 410)), "#d99a4a", LINE, 12) for x, w in ((40, 80), (330, 60))) + hill(420, "#e8a04a", 14, 2) \
        + "".join(group(limb("M0,0V-84M0,-30H-24V-58M0,-44H24V-70", "#5a9a4e", 15, 3), (x, 486), scale=s) for x, s in ((50, 1), (490, 1.2), (440, .6))) + below_board("#6a4a3a")


def coast():
    wave = lambda x, y, w: line(f"M{x},{y}q{w / 4},-5 {w / 2},0t{w / 2},0", "#ffffff", 2.6, .65)
    lighthouse = shape("M-17,0L-12,-112H12L17,0Z", "#fff4e4", LINE, 5, flat("M-20,-20H20V-44H-20ZM-20,-68H20V-90H-20Z", "#e0505a")) + shape(box(-12, -134, 24, 22, 2), "#ffe27a", LINE, 3) + shape("M-17,-134L0,-156L17,-134Z", "#7a3a5a", LINE, 3)
    shell = lambda x, y, s, c: group(shape("M0,0L-14,-12Q-12,-26 0,-28Q12,-26 14,-12Z", c, LINE, 3) + line("M0,-2V-24M-3,-4L-9,-20M3,-4L9,-20", dark(c, .3), 2), (x, y), scale=s)
    return sky(ALL, "#2f9ad8", "#8fdcf0", "#eafaf4", "#eafaf4") + sun(150, 150, 36) + soft(428, 180, 130, 80, "#fff3b0", .6) + cloud(90, 90, 1) + cloud(330, 70, 1.2) + cloud(250, 210, .7) + sky("M0,318H540V470H0Z", "#3fa8c8", "#6fd0cc") \
        + "".join(wave(x, y, w) for x, y, w in ((30, 342, 50), (150, 356, 70), (270, 338, 44), (90, 384, 80), (236, 392, 60), (330, 368, 50))) + shape("M350,402Q366,342 420,336Q500,320 560,352V430H360Z", "#7a8a72", LINE, 14, flat("M340,350Q420,320 560,340V362Q440,340 340,366Z", "#7cc45a")) \
        + group(lighthouse, (428, 340)) + group(shape("M-40,0Q0,16 40,0L32,18Q0,26 -32,18Z", "#8a5430", LINE, 4) + line("M0,2V-58", INK, 4) + shape("M4,-56L36,-8H4Z", "#fff4e4", LINE, 4), (190, 372), scale=.8) + hill(428, "#f2d898", 9, 1.4) + scattered(31, 60, lambda d: flat(circle(d.uniform(0, 540), d.uniform(446, 500), d.uniform(1.5, 3)), "#c9a868", .7)) \
        + shell(70, 484, 1.1, "#ffb0b8") + shell(120, 470, .7, "#fff0d4") + shell(470, 480, 1, "#c8b0f0") + group(shape(star(0, 0, 17), "#ff9a5a", LINE, 3), (416, 478)) + below_board("#5a5048")


def ashland():
    burnt = lambda x, s, m: group(line("M0,0Q5,-70 0,-128M0,-62L-34,-98M-20,-84L-24,-116M0,-78L30,-112M18,-98L40,-102", "#2a1c26", 11), (x, 468), scale=(s * m, s))
    glass = lambda x, s: group("".join(shape(polygon((a - w, 0), (a + t - w * .4, -h), (a + t + w * .5, -h * .82), (a + w, 0)), c, LINE, 5) for a, w, t, h, c in ((-20, 11, -12, 44, "#7fd8d0"), (18, 10, 12, 38, "#6fc0d8"), (0, 14, 0, 70, "#a8f0e0"))), (x, 496), scale=s)
    return sky(ALL, "#3a2438", "#8a3f48", "#e8804a", "#ffb46a") + soft(280, 250, 260, 190, "#ff9a3e", .7) + cloud(110, 90, 1.3, "#4a3040", .75) + cloud(420, 130, 1.5, "#4a3040", .7) + cloud(280, 70, 1.2, "#5a3844", .6) \
        + shape("M60,400L214,206Q246,222 270,212Q300,226 330,206L500,400Z", "#5a3a48", LINE, 24, flat("M236,206L262,290L246,330L282,400H310L290,324L304,280L296,206Z", "#ff8a2e") + flat("M256,206L274,286L262,324L290,400H300L278,324L290,280L284,206Z", "#ffe27a")) + hill(392, "#57404c", 12) + hill(440, "#6f5560", 9, 1) \
        + burnt(52, 1.2, 1) + burnt(118, .7, -1) + burnt(492, 1.3, -1) + glass(424, .9) + glass(182, .6) + glass(84, .5) + scattered(14, 60, lambda d: flat(circle(d.uniform(0, 540), d.uniform(150, 500), d.uniform(1.2, 3)), d.choice(("#ffd27a", "#ff9a4a")), .9)) + below_board("#4a3a40")


def kingdom():
    pillar = lambda x, h, s: group(shape(box(-17, -h, 34, h, 2), "#c8bce0", LINE, 8, "".join(flat(box(a, -h, 4, h, 1), "#8a7ab0", .6) for a in (-9, 0, 9))) + shape(box(-24, -10, 48, 12, 3), "#ded4f0", LINE, 3) + shape(f"M-24,{-h}L-20,{-h - 14}L-4,{-h - 9}L6,{-h - 20}L24,{-h - 12}V{-h}Z", "#ded4f0", LINE, 3), (x, 470), scale=s)
    lantern = lambda x, y: soft(x, y, 46, 46, "#ffd27a", .8) + group(THINGS["lantern"], (x - 24, y - 26), scale=.24)
    return sky(ALL, "#231c56", "#5a4296", "#c878a8", "#ffc88a") + stars(17, 110, 260) + sun(400, 130, 32, "#fff0d0") + cloud(110, 150, 1.1, "#b08ad0", .4) + cloud(430, 230, 1, "#e0a0c0", .45) + mountains(352, "#5a4a90", 19, "#c8b8f0", 110) + castle(262, 386, 1.45, "#a898c8", "#54407e", "#ffd27a") + hill(380, "#5a6a8a", 10) \
        + flat("M230,520Q262,440 248,386L276,386Q270,440 316,520Z", "#d8cce8", .85) + hill(440, "#4a7a70", 8, 1) + flat("M214,520Q252,480 254,438L276,438Q286,480 330,520Z", "#d8cce8", .85) + pillar(54, 132, 1) + pillar(128, 74, .8) + pillar(424, 96, .8) + pillar(494, 150, 1) + lantern(186, 452) + lantern(356, 452) + grass(23, 450, 500, "#2f5a54", ("#e8d8ff", "#ffe27a")) + below_board("#4a4468")


def ring(x, y, r, stone="#5a4a96", core="#8a6af0"):
    signs = "".join(emblem(list(ELEMENTS)[i % 5], x + (r + 17) * math.cos(i * math.pi / 6), y + (r + 17) * math.sin(i * math.pi / 6), 9) for i in range(12))
    swirl = "".join(group(line(f"M{x},{y}q{r * .5},{-r * .2} {r * .62},{r * .28}t{-r * .1},{r * .6}", light(core, .5), 7, .6), turn=i * 45, around=(x, y)) for i in range(8))
    return soft(x, y, r * 2, r * 2, core, .7) + shape(circle(x, y, r + 34), stone, LINE + 1, 8) + shape(circle(x, y, r), dark(core, .5), LINE + 1, 0, swirl + soft(x, y, r * .8, r * .8, "#ffffff", .95)) + signs


def summon():
    pillar = shape(box(14, 200, 66, 600, 3), "#6a55b0", LINE, 9) + shape(box(2, 176, 90, 34, 5), "#7d68c8", LINE, 6) + shape(box(2, 780, 90, 40, 5), "#7d68c8", LINE, 6) + "".join(emblem(list(ELEMENTS)[i % 5], 47, 260 + i * 84, 16) for i in range(6)) + group(THINGS["ascension_crystal"], (-6, 64), scale=1.08)
    steps = "".join(shape(f"M{270 - w},{y}V{y + 42}A{w},{w * .22} 0 0 0 {270 + w},{y + 42}V{y}Z", "#6a55b0", LINE, 6) + shape(circle(270, y, w, w * .22), "#8d78d8", LINE, 4) for w, y in ((212, 850), (164, 800), (120, 752)))
    return sky(ALL, "#1c1244", "#4a2a8e", "#6a45b8", "#241652", "#140c32") + stars(11, 120, 500) + rays(270, 450, "#b090ff", .09) + "".join(line(f"M270,840L{x},1170", "#8a6ad0", 2, .35) for x in range(-200, 760, 90)) + pillar + mirrored(pillar, 270) + ring(270, 450, 150) + steps \
        + flat(polygon((176, 752), (200, 440), (340, 440), (364, 752)), "#d9ccff", .3) + soft(270, 752, 150, 50, "#ffffff", .9) + scattered(17, 26, lambda d: sparkle(d.uniform(150, 390), d.uniform(380, 740), d.uniform(4, 10))) + "".join(group(THINGS["ascension_crystal"], p, scale=2) for p in ((-70, 1000), (410, 1000)))


def tower():
    bricks = scattered(31, 90, lambda d: shape(box(d.uniform(130, 370), d.uniform(0, 960), d.uniform(30, 60), 22, 3), d.choice(("#7d86b4", "#6c749f", "#8e97c2")), 2, 2))
    rims = "".join(shape(f"M112,{y}Q270,{y + 46} 428,{y}V{y + 26}Q270,{y + 72} 112,{y + 26}Z", "#98a2cc", LINE, 6) for y in (130, 350, 570, 790))
    windows = "".join(soft(x, y, 50, 50, "#ffc04a", .5) + shape(f"M{x - 20},{y + 30}V{y}A20,20 0 0 1 {x + 20},{y}V{y + 30}Z", "#ffd06a", LINE + 1, 4) + line(f"M{x},{y - 18}V{y + 28}M{x - 18},{y + 4}H{x + 18}", INK, 3) for x, y in ((270, 80), (200, 290), (340, 290), (270, 510), (200, 720), (340, 720)))
    return sky(ALL, "#141a4a", "#2c3a84", "#4a5ab0", "#33407e", "#1c2450") + stars(5, 150, 800) + sun(74, 220, 44, "#eef2ff") + cloud(470, 300, 1.1, "#8d9ae0", .5) + cloud(60, 500, 1.2, "#8d9ae0", .45) + cloud(490, 640, 1.1, "#8d9ae0", .5) + mountains(1010, "#4a5a9e", 6, high=180) + hill(1010, "#2a4a5e", 10) \
        + shape("M130,-20H410V930L450,1080H90L130,930Z", "#747da9", LINE + 1, 16, bricks + flat("M340,0H500V1100H340Z", "#1c1a50", .28)) + rims + windows + soft(270, 1010, 120, 100, "#ffc04a", .6) + shape("M216,1080V990A54,54 0 0 1 324,990V1080Z", "#8a5430", LINE + 2, 6) + shape("M270,936A54,54 0 0 1 324,990V1080H270Z", "#ffd27a", LINE, 4) + "".join(shape(box(190 - i * 18, 1076 + i * 22, 160 + i * 36, 24, 5), "#98a2cc", LINE, 4) for i in range(3)) + "".join(pine(x, y, 1.7, "#24506a") for x, y in ((34, 1130), (92, 1160), (452, 1156), (508, 1130)))


def portal():
    island = lambda x, y, s: group(shape("M-200,0Q-100,-26 0,-24T200,0L120,70L40,110L0,170L-50,112L-130,74Z", "#6a559c", LINE / s, 12) + shape("M-206,0Q-100,-36 0,-34T206,0Q150,26 100,10Q40,34 0,14Q-60,34 -110,10Q-160,24 -206,0Z", "#4aa88a", LINE / s, 6), (x, y), scale=s)
    return sky(ALL, "#1a1250", "#4a2f9a", "#3a55b8", "#2a7ab0", "#123a6a") + soft(120, 180, 260, 200, "#c050d8", .4) + stars(41, 190, 1000) + "".join(cloud(x, y, s, "#7a8ae8", .4) for x, y, s in ((60, 620, 1.4), (480, 700, 1.6), (240, 880, 1.5))) + "".join(island(*p) for p in ((60, 270, .2), (470, 230, .24), (500, 400, .16), (90, 930, .3), (440, 990, .36))) \
        + island(270, 700, 1.2) + "".join(shape(box(150 + i * 18, 640 + 0 - i * 20, 240 - i * 36, 26, 5), "#7d86c0", LINE, 5) for i in range(3)) + ring(270, 430, 150, "#6a74b0", "#4a8af0") + "".join(group(THINGS["ascension_crystal"], p, scale=.8) for p in ((60, 610), (400, 612)))


def arena():
    people = scattered(51, 900, lambda d: (lambda x, y: flat(circle(x, y, 6, 7), d.choice(("#e8a08a", "#c97a8a", "#8aa8d0", "#e8c88a", "#a58ac0", "#f2dcc0")), .85))(d.uniform(0, 540), d.uniform(230, 430)))
    flags = "".join(line(f"M{x},{y}V{y - 60}", INK, 4) + shape(f"M{x + 2},{y - 58}q20,-10 40,4v26q-20,-14 -40,-4Z", c, LINE, 3) for x, y, c in ((20, 190, "#e8474d"), (110, 214, "#f5b72e"), (200, 226, "#3f8ff2"), (290, 228, "#4cb84a"), (380, 220, "#9a57e6"), (470, 200, "#e8474d")))
    banner = "".join(shape(f"M{x},490h54v92l-27,-20l-27,20Z", ELEMENTS[c], LINE, 5) + emblem(c, x + 27, 522, 15) for x, c in ((30, "Red"), (120, "Blue"), (366, "Green"), (456, "Purple")))
    return sky(ALL, "#3f8fe8", "#b0e0ff", "#fff0d0", "#fff0d0") + sun(110, 90, 38) + cloud(380, 90, 1.3) + cloud(130, 150, .8) + flags + shape("M-20,180Q270,270 560,180V480H-20Z", "#c99a6a", LINE, 0, people + line("M0,300Q270,372 540,300M0,370Q270,430 540,370", "#8a5a3a", 4)) + line("M-20,184Q270,274 560,184", "#f0d0a0", 17) + "".join(flat(f"M{x},{222 + 24 * math.sin(x / 172):.0f}v-14a7,7 0 0 1 14,0v14Z", "#7a4a34") for x in range(6, 540, 28)) \
        + shape("M-20,460Q270,500 560,460V640H-20Z", "#d9aa70", LINE, 8, line("M0,520H540M0,570H540M60,480V520M160,520V570M380,520V570M480,570V620", "#b0804a", 3)) + banner + shape("M212,640V540A58,58 0 0 1 328,540V640Z", "#4a3040", LINE + 2, 0, line("M236,480V640M260,480V640M284,480V640M308,480V640M210,550H330M210,590H330", "#a0a8c0", 6)) \
        + sky("M0,630Q270,586 540,630V1170H0Z", "#f4d596", "#e8bd72", "#b07a4a") + line(circle(270, 830, 210, 74), "#fff0c8", 7, .7) + line(circle(270, 830, 184, 62), "#fff0c8", 3, .5) + scattered(57, 60, lambda d: line(f"M{d.randint(0, 520)},{d.randint(680, 1150)}h{d.randint(8, 24)}", "#b07f45", 3, .5))


def world_map():
    path = "M250,1150C330,1060 440,1010 390,900S140,820 150,720S400,690 410,600S180,500 180,420S380,360 370,250L290,190"
    marks = scattered(61, 50, lambda d: (lambda x, y: pine(x, y, .5, "#4f8a4a") if x % 2 > 1 else tree(x, y, .42, "#7ab050"))(d.uniform(20, 520), d.uniform(880, 1150)))
    peaks = scattered(63, 18, lambda d: (lambda x, y, w: shape(polygon((x - w, y), (x, y - w * 1.5), (x + w, y)), "#a8a0b8", LINE, 6) + flat(polygon((x, y - w * 1.5), (x - w * .35, y - w), (x, y - w * .9), (x + w * .35, y - w)), "#ffffff"))(d.uniform(20, 520), d.uniform(340, 540), d.uniform(20, 36)))
    return sky(ALL, "#f7dfa8", "#efd090", "#d8e0a0", "#a8cf86") + flat(circle(270, 440, 290, 110), "#b8aac8", .5) + flat(circle(270, 740, 300, 120), "#7ab8a0", .45) + line("M-10,610Q120,560 260,620T550,600", "#5ab0d8", 30) + peaks + marks \
        + scattered(65, 10, lambda d: (lambda x, y: flat(circle(x, y, 34, 9), "#6ac0c8", .9) + line(f"M{x + 20},{y}v-30", "#5a7a4a", 4))(d.uniform(30, 510), d.uniform(690, 830))) + line(path, "#8a5a3a", 27) + line(path, "#fbe6b4", 19) + line(path, "#d8b070", 3) + castle(270, 190, .9, "#f4e0c8", "#d9505a") + line(box(12, 12, 516, 1146, 10), "#a5733e", 6, .6)


def festival():
    burst = lambda x, y, r, c: "".join(line(f"M{x + r * .3 * math.cos(a / 2.55):.0f},{y + r * .3 * math.sin(a / 2.55):.0f}L{x + r * math.cos(a / 2.55):.0f},{y + r * math.sin(a / 2.55):.0f}", c, 4, .9) + flat(circle(round(x + r * 1.1 * math.cos(a / 2.55)), round(y + r * 1.1 * math.sin(a / 2.55)), 4), c) for a in range(16)) + soft(x, y, r, r, c, .4)
    bulbs = "".join(soft(x, 240 + 34 * math.sin(x / 86), 16, 16, "#ffe08a", .8) + flat(circle(x, round(240 + 34 * math.sin(x / 86)), 5), "#fff6c8") for x in range(0, 550, 26))
    pennants = "".join(shape(polygon((x, 130 + x % 3 * 4), (x + 30, 130), (x + 15, 168)), list(ELEMENTS.values())[x // 36 % 5], LINE, 2) for x in range(0, 540, 36))
    stage = shape("M34,850V930A236,70 0 0 0 506,930V850Z", "#b8404e", LINE + 1, 8) + shape(circle(270, 850, 236, 64), "#d9935a", LINE + 1, 6, "".join(line(f"M{x},780V920", "#a8683a", 3) for x in range(40, 520, 34))) + "".join(flat(circle(round(270 + 232 * math.cos(a / 7)), round(892 + 66 * math.sin(a / 7)), 6), "#fff0a8") for a in range(1, 22))
    return sky(ALL, "#241456", "#7a2f8a", "#e0708a", "#5a2a72", "#2a1648") + stars(71, 90, 400) + rays(270, 560, "#ffd08a", .12) + soft(270, 560, 260, 220, "#ffc07a", .6) + burst(90, 230 - 40, 66, "#ffc04a") + burst(270, 80, 56, "#ff7ab0") + burst(450, 200 - 40, 74, "#6ad8ff") + pennants + bulbs + hill(760, "#6a3078", 10) + tent(74, 830, 1.35, "#e0505a") + tent(470, 830, 1.35, "#3f7fd8") + stage + scattered(73, 80, lambda d: group(flat("M-4,-2H4V2H-4Z", d.choice(list(ELEMENTS.values()))), (d.uniform(0, 540), d.uniform(200, 1100)), d.randint(0, 180), 1.4))


def market():
    shelf = lambda x: "".join(shape(box(x, y, 150, 14, 2), "#8a5430", LINE, 3) + "".join(group(THINGS[k], (x + 6 + i * 46, y - 42), scale=.42) for i, k in enumerate(names)) for y, names in ((440, ("elixir", "healing_potion", "energy_flask")), (530, ("gems", "gold", "flask_of_fire")), (620, ("bomb", "brew", "paint_pot"))))
    cloth = "".join(flat(polygon((270, -120), (x, 330), (x + 54, 330)), "#b8405a" if i % 2 else "#f0cfa0") for i, x in enumerate(range(-54, 594, 54)))
    lamps = "".join(line(f"M{x},0V{y}", "#3a2030", 4) + soft(x, y + 24, 90, 90, "#ffb84a", .6) + group(THINGS["lantern"], (x - 30, y - 10), scale=.6) for x, y in ((90, 230), (190, 150), (350, 150), (450, 230)))
    return sky(ALL, "#5a2040", "#8a3a50", "#5a2a40", "#2a1430") + cloth + flat(box(0, 330, 540, 360), "#4a2038", .92) + shelf(10) + shelf(380) + shape(box(120, 640, 300, 130, 6), "#a8663a", LINE + 1, 8) + shape("M106,622H434V660H106Z", "#c9844a", LINE + 1, 6) + shape("M200,640H340V700L305,684L270,706L235,684L200,700Z", "#8a45c0", LINE, 4) + group(THINGS["chest_4"], (140, 540), scale=.9) + group(THINGS["gold"], (330, 560), scale=.66) \
        + sky("M0,770H540V1170H0Z", "#5a3040", "#2a1430") + shape("M150,800H390L480,1180H60Z", "#b03a50", LINE, 0, line("M164,810H376L460,1170M164,810L80,1170", "#f0b04a", 8)) + shape(polygon((270, 880), (330, 950), (270, 1040), (210, 950)), "#f0b04a", LINE, 4) + lamps


def night():
    return sky(ALL, "#101a44", "#22397a", "#2c4c86", "#182a58", "#0e1838") + stars(81, 110, 500) + sun(150, 250, 42, "#cfdcff") + cloud(400, 190, 1.2, "#5a74b8", .5) + cloud(100, 400, 1.1, "#5a74b8", .35) + mountains(620, "#2c4680", 5, "#7a94d0", 190) + hill(620, "#1a3358", 16) + "".join(pine(x, 660 + x % 11 * 4, 1.3 + x % 4 * .2, "#16294e") for x in range(0, 560, 40)) + hill(700, "#12244a", 14, 1)


def who(name, number, color, kind, x, feet, size, turned_left=False):
    """A hero who stands somewhere."""
    figure = hero(name, number, color, kind)
    return group(mirrored(figure, 130) if turned_left else figure, (x - 130 * size, feet - 330 * size), scale=size)


def raised(scene, way, ground):
    """What stands on the ground comes into the upper half, which events show."""
    return flat(ALL, ground) + group(scene, (0, -way)) + sky(box(0, 1000 - way, 540, 200 + way), ground + "00", ground, ground)


def spirit_marsh():
    return marsh() + soft(270, 320, 200, 170, "#dff6ff", .55) + group(creature("cave_bat", 5, "Purple"), (24, 200), scale=.62) + group(creature("frost_wisp", 17, "Blue"), (152, 190), scale=1.18) \
        + group(creature("ash_imp", 4, "Blue"), (390, 310), scale=.56) + "".join(group(THINGS["lantern"], p, -8, .6) for p in ((6, 352), (470, 226)))


def hero_call():
    return raised(summon(), 336, "#1a1040") + who("vessa", 102, "Green", "Mage", 112, 440, .66) + who("marrok", 108, "Red", "Attacker", 430, 440, .66, True) + who("odrun", 101, "Blue", "Tank", 270, 432, .84)


def star_gate():
    return raised(portal(), 262, "#16386a") + who("lira", 104, "Purple", "Healer", 128, 452, .72) + who("ishka", 109, "Yellow", "Attacker", 412, 452, .72, True)


def candle_night():
    return raised(night(), 216, "#12244a") + soft(270, 330, 240, 170, "#ffcf7a", .45) + group(creature("grave_candle", 21, "Yellow"), (162, 204), scale=1.1) + group(creature("dusk_moth", 20, "Purple"), (22, 160), scale=.6) \
        + "".join(group(THINGS["moon_candle"], (x, y), scale=s) for x, y, s in ((26, 352, .9), (106, 380, .6), (424, 358, .85), (382, 390, .5)))


def first_lights():
    return raised(home("night"), 236, "#24505a") + group(creature("honey_bear", 18, "Yellow"), (168, 226), scale=1.05) + "".join(group(THINGS["festival_star"], p, 9, s) for p, s in (((40, 220), .7), ((432, 190), .8), ((110, 160), .4), ((390, 330), .5)))


def way(width, height, scene, foot):
    """A card of the explore tab: a scene in a frame, and a dark foot for its name."""
    frame = box(2, 2, width - 4, height - 4, 16)
    return clipped(scene + sky(box(0, height - foot, width, foot), "#2c3a72", "#1c2450") + line(f"M0,{height - foot}H{width}", INK, 3), frame) \
        + line(frame, INK, 4) + line(box(5.5, 5.5, width - 11, height - 11, 13), "#8d9ad0", 2, .8)


def ways():
    return {"way_tower": ((250, 418), way(250, 418, group(tower(), (-74, -30), scale=.74) + group(creature("cinder_drake", 9, "Green"), (92, 190), scale=.84), 74)),
            "way_portal": ((250, 204), way(250, 204, group(portal(), (-10, -149), scale=.5), 74)),
            "way_arena": ((250, 204), way(250, 204, group(arena(), (-20, -180), scale=.54) + who("odrun", 101, "Blue", "Tank", 80, 158, .43) + who("ishka", 109, "Yellow", "Attacker", 172, 158, .43, True), 52)),
            "way_missions": ((514, 328), way(514, 328, group(forest(), (0, -260)) + who("marrok", 108, "Red", "Attacker", 92, 232, .62) + who("vessa", 102, "Green", "Mage", 202, 232, .62)
                                              + who("ishka", 109, "Yellow", "Attacker", 312, 232, .62, True) + who("lira", 104, "Purple", "Healer", 422, 232, .62, True), 84))}


def wheel_face():
    """Eight sectors of a prize wheel in a box of 500; the second, clockwise from the top, has the jackpot."""
    at = lambda degrees, r: (round(250 + r * math.sin(math.radians(degrees)), 1), round(250 - r * math.cos(math.radians(degrees)), 1))
    whole = ""
    for i, color in enumerate(("#8a55e0", "#f5b72e", "#3f8ff2", "#e0505a", "#8a55e0", "#4cb05a", "#3f8ff2", "#e0505a")):
        (ax, ay), (bx, by) = at(i * 45 - 22.5, 216), at(i * 45 + 22.5, 216)
        whole += shape(f"M250,250L{ax},{ay}A216,216 0 0 1 {bx},{by}Z", color, LINE + 1, 0, soft(*at(i * 45, 60), 120, 120, "#ffffff", .5 if i == 1 else .28))
    return whole


def wheel_rim():
    """Stays while the face turns."""
    bulbs = "".join(shape(circle(round(250 + 228 * math.sin(i * math.pi / 12), 1), round(250 - 228 * math.cos(i * math.pi / 12), 1), 7), "#fffbe0" if i % 2 else "#ff8a6a", 2.5, 1) for i in range(24) if i)
    ring = lambda r, w, color: line(circle(250, 250, r), color, w)
    return ring(228, 38, INK) + ring(228, 30, "#e8952a") + ring(234, 14, "#ffc95a") + bulbs + shape(circle(250, 250, 44), GOLD, LINE + 1, 5) + shape(circle(250, 250, 31), "#5a2a9a", LINE, 3) + shape(star(250, 251, 21), "#ffd65a", LINE, 2) \
        + shape("M214,0H286L278,16Q262,34 250,66Q238,34 222,16Z", "#e8404a", LINE + 1, 5)


PLACES = {"home": home, "home_day": lambda: home("day"), "forest": forest, "marsh": marsh, "mountain": mountain, "coast": coast, "ashland": ashland, "kingdom": kingdom, "desert": desert,
          "summon": summon, "tower": tower, "portal": portal, "arena": arena, "map": world_map, "festival": festival, "market": market, "night": night,
          "spirit_marsh": spirit_marsh, "hero_call": hero_call, "star_gate": star_gate, "candle_night": candle_night, "first_lights": first_lights}


BESIDE = (1000, 1080)


def beside(is_right=False):
    """The camp at night, which a wide window shows beside the game, with the wall that the game stands in."""
    w, h = BESIDE
    wide = lambda content: group(content, scale=(w / 540, 1))
    lit = lambda x, y, r: soft(x, y, r, r, "#ffb84a", .5)
    trees = "".join(pine(x, 760 + x % 13 * 3, 1.5 + x % 5 * .16, "#16324e") for x in range(-10, 880, 62))
    heaven = scattered(34 + is_right, 130, lambda d: flat(circle(d.uniform(0, w), d.uniform(0, 520), d.choice((1.5, 2, 3))), "#ffffff", round(d.uniform(.3, .9), 2))) + scattered(37, 9, lambda d: sparkle(d.uniform(0, w), d.uniform(0, 420), d.uniform(8, 14)))
    if is_right:
        far, tents, hearth = ring(590, 500, 92, "#5a5a9a", "#7a6af0"), ((470, 920, 1.3, "#4a9c5e"), (760, 870, .95, "#e0a03a"), (140, 890, 1.1, "#e0505a")), (610, 960)
    else:
        heaven += sun(500, 200, 50, "#eef2ff")
        far, tents, hearth = castle(590, 660, 1.5, "#6a62a0", "#44366e", "#ffd27a"), ((440, 880, 1, "#e0505a"), (700, 930, 1.3, "#3f7fd8"), (130, 900, 1.2, "#8a55d8")), (530, 980)
    camp = "".join(lit(x, y - 40, 150 * s) + tent(x, y, s, c) for x, y, s, c in tents) + fire(*hearth, 1)
    front = "".join(pine(x, 1100, s, "#0e2038") for x, s in ((20, 3), (250, 2.2), (345, 1.6), (800, 2.3)))
    scene = sky(box(0, 0, w, h), "#10143c", "#28306e", "#5a4a92", "#a8608e") + heaven + "".join(cloud(x, y, s, "#8d9ae0", a) for x, y, s, a in ((150, 330, 1.5, .35), (690, 300, 1.5, .3), (330, 120, 1.4, .25))) \
        + wide(mountains(640, "#3a3f7e", 12 + is_right, "#a8b0e0", 230)) + far + wide(hill(650, "#24486a", 16)) + trees + wide(hill(800, "#1e4058", 14, 1) + grass(35, 830, 1060, "#14304a")) + camp + front
    stones = "".join(flat(box(850 + i % 2 * 52 + j * 104, y, 98, 42, 6), c, .5) for i, y in enumerate(range(34, h, 48)) for j, c in enumerate(("#8791c4", "#6f79ac")))
    wall = shape(box(876, -20, 160, h + 60), "#5f689c", 6, 0, stones + flat(box(876, -20, 26, h + 60), "#ffffff", .12) + flat(box(964, -20, 40, h + 60), "#141032", .45))
    ledges = "".join(shape(box(858, y, 180, 34, 8), "#8791c4", 5, 6) for y in (-8, 606, 1050))
    flag = shape("M886,112H990V452L938,410L886,452Z", "#7a45c8", 5, 8, line("M898,106V424L938,394L978,424V106", GOLD, 5)) + shape(star(938, 246, 34), "#ffd65a", 4, 4) + emblem("Green" if is_right else "Red", 938, 164, 19) + emblem("Yellow" if is_right else "Blue", 938, 326, 19) + limb("M874,110H1002", GOLD, 13, 4)
    lamp = soft(938, 760, 230, 230, "#ffb84a", .75) + line("M938,640V706", INK, 7) + group(THINGS["lantern"], (874, 690), scale=1.28)
    whole = scene + flat(box(0, 0, w, h), "#12123a", .34) + wall + ledges + flag + flat(box(856, 0, 144, h), "#12123a", .2) + lamp + flat(box(w - 5, 0, 5, h), INK)
    return mirrored(whole, w / 2) if is_right else whole


def icon(figure):
    """The game's own sign, 256 wide and high: a hero looks out of a tile."""
    tile = box(8, 8, 240, 240, 52)
    ground = sky(tile, light(ELEMENTS["Blue"], .35), ELEMENTS["Blue"], dark(ELEMENTS["Blue"], .45))
    rim = line(tile, INK, 14) + line(tile, GOLD, 6)
    return clipped(ground + group(rays(128, 120, "#ffffff", .16)) + soft(128, 120, 120, 120, "#ffffff", .45)
                   + group(figure, (-64, 2), scale=1.42), tile) + rim


SUMMON = (640, 256)


def summon_banner(color, figures, thing=None):
    """Whom a summon may bring: up to three large heads at the right. The left half is for its name."""
    w, h = SUMMON
    middle = 472 if figures else 330
    whole = sky(box(0, 0, w, h), dark(color, .5), color, light(color, .35), x=1, y=0) + group(rays(middle, 150, "#ffffff", .17), turn=5, around=(middle, 150)) + soft(middle, 150, 190, 150, "#ffffff", .55)
    if thing and not figures:
        whole += group(THINGS[thing], (middle - 62, 66), scale=1.24)
    standing = {0: (), 1: ((0, 1.5, 30),), 2: ((-74, 1.2, 78), (78, 1.2, 78)), 3: ((-104, 1.06, 84), (106, 1.06, 84), (0, 1.3, 66))}
    for (x, size, top), figure in zip(standing[len(figures)], figures):
        whole += group(figure, (middle + x - 130 * size, top), scale=size)
    return whole + "".join(sparkle(middle + x, y, size) for x, y, size in (
        ((-176, 62, 12), (136, 40, 10), (150, 120, 7), (-150, 190, 7)) if figures else ((92, 50, 10), (-84, 214, 8), (104, 190, 7))))


def banner(color, figures, thing=None):
    """A wide picture with up to three figures before rays of a colour."""
    w, h, middle = 600, 240, 300
    whole = sky(box(0, 0, w, h), light(color, .2), dark(color, .35), dark(color, .6)) + group(rays(middle, 130, "#ffffff", .12), (0, 0)) + scattered(91, 40, lambda d: flat(circle(d.uniform(0, w), d.uniform(0, h), d.uniform(1.5, 4)), "#ffffff", .6)) + soft(middle, 130, 260, 140, "#ffffff", .4)
    if thing:
        whole += group(THINGS[thing], (26, 66), scale=1.25) + group(THINGS[thing], (450, 66), scale=1.25)
    standing = {0: (), 1: ((0, 1.25),), 2: ((-65, 1.1), (75, 1.1)), 3: ((-120, 1), (120, 1), (0, 1.25))}
    for (x, size), figure in zip(standing[len(figures)], figures):
        whole += group(figure, (middle + x - 130 * size, 20 if size > 1.1 else 50), scale=size)
    return whole
