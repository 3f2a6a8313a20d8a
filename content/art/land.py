"""Parts of landscapes. The further away a thing is, the more it has the colour of the air. Nothing here has
the dark outline of figures, so that figures stand out."""

import random

from art.svg import *

LINE = 3.0  # the width of outlines, thinner than those of figures


def scattered(seed, count, draw):
    """Draws something at random places, which are the same with each build."""
    dice = random.Random(seed)
    return "".join(draw(dice) for _ in range(count))


def far(content, air, part=.55):
    """Mixes the colour of the air into the outlines of distant things."""
    return content.replace(INK, mix(INK, air, part))


def blob(circles, color, edge=3.0):
    """Round masses such as the crown of a tree: dark below, and light where the sun comes from."""
    outline = "".join(circle(*c) for c in circles)
    top = min(c[1] - c[-1] for c in circles)
    bottom = max(c[1] + c[-1] for c in circles)
    lit = "".join(flat(circle(x - r[0] * .18, y - r[-1] * .3, r[0] * .62, r[-1] * .5), light(color, .32), .5) for x, y, *r in circles)
    return (line(outline, deep(color, .52), edge * 2) if edge else "") \
        + clipped(sky(box(-900, top, 2400, bottom - top), light(color, .12), color, deep(color, .34)) + lit, outline)


def cloud(x, y, s, color="#ffffff", alpha=.9):
    puffs = ((-58, -4, 24, 19), (-32, -20, 27, 24), (4, -28, 36, 31), (40, -14, 27, 23), (62, -1, 20, 16), (-10, 0, 44, 17), (28, 3, 34, 14))
    body = "".join(circle(*p) for p in puffs)
    shade = mix(color, "#7f9fd8", .42)
    return group(clipped(sky(box(-90, -60, 180, 82), color, color, shade) + "".join(flat(circle(px - 4, py - 6, w * .7, h * .6), light(color, .5), .16) for px, py, w, h in puffs[:5]), body),
                 (x, y), scale=s, alpha=alpha)


def birds(color, *places):
    """Distant birds: x, y and half the width of their wings."""
    return "".join(line(f"M{x - w},{y - w * .2:g}Q{x - w * .4:g},{y - w * .6:g} {x},{y}Q{x + w * .4:g},{y - w * .6:g} {x + w},{y - w * .2:g}", color, w * .22) for x, y, w in places)


def balloon(x, y, s, color, air):
    """A balloon with a basket, as seen through so much air that it stays calm."""
    cover = "M-9,42C-34,20 -44,0 -40,-18C-34,-44 34,-44 40,-18C44,0 34,20 9,42Z"
    stripes = flat("M-9,42C-24,20 -26,-20 -12,-40H12C26,-20 24,20 9,42Z", "#fff4dc") + flat("M-4,42C-8,20 -8,-20 -4,-40H4C8,-20 8,20 4,42Z", color) + flat("M4,44C30,16 34,-14 18,-40H50V44Z", "#3a2a70", .18)
    basket = line("M-8,42L-7,56M8,42L7,56", mix("#7a5a48", air, .3), 2) + sky(box(-9, 56, 18, 13, 3), "#c08a58", "#8a5a3a")
    return group(basket + clipped(flat(cover, color) + stripes + flat(box(-50, -50, 100, 100), air, .3), cover) + line(cover, mix(dark(color, .5), air, .45), 2), (x, y), scale=s)


def sky_lantern(x, y, s):
    """A paper lantern that floats through the night."""
    paper = "M-13,16Q-22,-12 -12,-20Q0,-27 12,-20Q22,-12 13,16Z"
    return group(soft(0, 0, 50, 50, "#ffc25a", .6) + sky(paper, "#ff9a4a", "#ffc45a", "#fff2b0") + line("M-5,16Q-9,-10 -5,-23M5,16Q9,-10 5,-23", "#d8703a", 1.6, .6) + line(paper, "#9a4a50", 2), (x, y), 5, s)


def stars(seed, count, bottom=600):
    return scattered(seed, count, lambda d: flat(circle(d.uniform(0, 540), d.uniform(0, bottom), d.choice((1, 1.5, 2.4))), "#ffffff", round(d.uniform(.4, 1), 2))) \
        + scattered(seed + 1, count // 12, lambda d: sparkle(d.uniform(0, 540), d.uniform(0, bottom), d.uniform(5, 10)))


def sun(x, y, r, color="#fff3b0"):
    return soft(x, y, r * 5, r * 5, color, .65) + soft(x, y, r * 2, r * 2, color, .8, .4) + flat(circle(x, y, r), light(color, .4))


def haze(y, color, high=60, alpha=.75):
    """Haze in front of distant things."""
    return sky(box(0, y - high, 540, high), color + "00", color + f"{round(alpha * 255):02x}")


def hill(y, color, bend=30, shift=0.0, bottom=1170, rim=.5):
    top = "L".join(f"{x},{y + bend * math.sin(x / 90 + shift):.1f}" for x in range(-20, 580, 20))
    deep_end = min(bottom, y + 260)
    return sky(f"M-20,{deep_end}L{top}L560,{deep_end}Z", light(color, .2), color, deep(color, .16)) + (flat(f"M-20,{deep_end - 1}H560V{bottom}H-20Z", deep(color, .16)) if bottom > deep_end else "") \
        + line(f"M{top}", light(color, .5), 2.4, rim)


def mountains(y, color, seed, snow="#ffffff", high=150, count=7):
    """A chain of peaks, lit from the left and fading into the air at their feet."""
    air = light(color, .45)

    def peak(d, i):
        x, h = (i + d.uniform(.1, .9)) * 600 / count - 30, d.uniform(.5, 1) * high
        w, top = h * d.uniform(.62, .85), y - h
        edge = [(x + w * t + d.uniform(-.04, .04) * h, top + h * t) for t in (.25, .5, .75)]
        ridge = [(x + w * t * .3 * (1 if j % 2 else -.2), top + h * t) for j, t in enumerate((.2, .42, .66))]
        whole = polygon((x - w, y), (x, top), *edge, (x + w, y))
        cap = polygon((x, top), (x + w * .34, top + h * .34), (x + w * .2, top + h * .3), (x + w * .1, top + h * .42), (x - w * .04, top + h * .31), (x - w * .16, top + h * .44), (x - w * .36, top + h * .36))
        shade = polygon((x, top), *edge, (x + w, y), (x + w * .1, y), *ridge[::-1])
        return h, sky(whole, light(color, .16), light(color, .1), air) + clipped(flat(cap, snow) + sky(shade, deep(color, .2) + "b0", color + "90", air + "00"), whole)
    dice = random.Random(seed)
    return "".join(drawing for _, drawing in sorted((peak(dice, i) for i in range(count)), reverse=True))


def tree(x, y, s, color="#4a9c3e", trunk="#7a4a2c"):
    return flat(circle(x, y + 2, 44 * s, 7 * s), deep(color, .5), .35) + group(
        line("M0,-2V-50M0,-34L-16,-54M0,-38L15,-56", deep(trunk, .5), 15) + line("M0,-2V-50M0,-34L-16,-54M0,-38L15,-56", trunk, 9) + line("M-2,-4V-40", light(trunk, .3), 3, .6)
        + blob(((-30, -62, 22), (30, -60, 21), (0, -54, 24), (-19, -88, 25), (17, -92, 25), (0, -72, 26)), color), (x, y), scale=s)


def pine(x, y, s, color="#2f6b4a"):
    edge = deep(color, .45)
    tiers = "".join(line(path, edge, 4) + sky(path, light(color, .25), color, deep(color, .25)) + flat(f"M0,{b - 44}L{-w * .8:g},{b - 3}Q{-w * .3:g},{b + 3} {-w * .15:g},{b}Z", light(color, .45), .35)
                    for w, b in ((31, -10), (25, -34), (18, -57)) for path in (f"M{-w},{b}L0,{b - 46}L{w},{b}Q{w * .5:g},{b + 7} 0,{b + 4}Q{-w * .5:g},{b + 7} {-w},{b}Z",))
    return group(line("M0,0V-14", "#5b3a2a", 8) + tiers, (x, y), scale=s)


def wood(y, color, seed, high=30, step=13, foot=0):
    """The silhouette of a distant row of pines. With `foot`, it is filled that far below `y`, so that nothing shows
    through it."""
    def one(d, x):
        h, w = d.uniform(.65, 1.1) * high, d.uniform(.22, .3) * high
        return f"M{x - w:.1f},{y}L{x - w * .5:.1f},{y - h * .42:.1f}L{x - w * .72:.1f},{y - h * .42:.1f}L{x:.1f},{y - h:.1f}L{x + w * .72:.1f},{y - h * .42:.1f}L{x + w * .5:.1f},{y - h * .42:.1f}L{x + w:.1f},{y}Z" \
            + (f"M{x - w * .72:.1f},{y - h * .42:.1f}H{x + w * .72:.1f}V{y + foot}H{x - w * .72:.1f}Z" if foot else "")
    dice = random.Random(seed)
    undergrowth = high * (.32 if foot else .18)
    return sky("".join(one(dice, x + dice.uniform(-4, 4)) for x in range(-6, 552, step)) + box(-10, y - undergrowth, 560, undergrowth + high * .02 + foot), color, light(color, .3))


def bush(x, y, s, color="#3f9a3a", flowers=()):
    dice = random.Random(int(x * 7 + y))
    dots = "".join(flat(circle(dice.uniform(-60, 60), dice.uniform(-44, -8), 4), dice.choice(flowers)) for _ in range(9)) if flowers else ""
    return group(blob(((-58, -8, 34, 28), (-20, -26, 38, 36), (24, -22, 40, 34), (62, -6, 32, 26), (0, 4, 70, 26)), color) + dots, (x, y), scale=s)


def grass(seed, y0, y1, color, flowers=()):
    def tuft(d):
        y = d.uniform(y0, y1)
        x, s = d.uniform(0, 540), .7 + .6 * (y - y0) / max(1, y1 - y0)
        return line(f"M{x - 5 * s:.0f},{y - 6 * s:.0f}L{x:.0f},{y:.0f}L{x + 1 * s:.0f},{y - 10 * s:.0f}M{x:.0f},{y:.0f}L{x + 6 * s:.0f},{y - 6 * s:.0f}", color, round(2.2 * s, 1), .55)

    def flower(d):
        x, y, c = d.uniform(0, 540), d.uniform(y0, y1), d.choice(flowers)
        r = 1.6 + 1.6 * (y - y0) / max(1, y1 - y0)
        return "".join(flat(circle(round(x + a * r, 1), round(y + b * r, 1), r), c) for a, b in ((-1, 0), (1, 0), (0, -1), (0, 1))) + flat(circle(round(x, 1), round(y, 1), r * .8), "#ffd24a" if c != "#ffe27a" else "#fffbe8")
    return scattered(seed, 50, tuft) + (scattered(seed + 5, 24, flower) if flowers else "")


def heaven(*colors):
    """Returns a sky with these colours from top to bottom. The last one also fills the area of the land."""
    return sky(box(0, 0, 540, 440), *colors) + flat(box(0, 438, 540, 732), colors[-1])


def below_board(earth, turf):
    """The edge of the land, and the quiet ground under the board of a battle."""
    edge = lambda y, w, h: f"M-20,{y}" + "".join(f"q{w / 2:g},{h if i % 3 else h * 1.7:g} {w},0" for i in range(int(600 / w))) + "V500H-20Z"
    ground = sky("M-20,500H560V1170H-20Z", dark(earth, .35), dark(earth, .72), "#1c1936", "#17152f", "#141230")
    stones = scattered(9, 30, lambda d: flat(circle(d.uniform(0, 540), d.uniform(544, 650), d.uniform(5, 15), d.uniform(4, 8)), light(earth, .25), .2))
    return ground + stones + flat(edge(524, 17, 13), mix(deep(turf, .5), dark(earth, .5), .3)) + sky(edge(513, 15, 12), turf, deep(turf, .25)) + sky(box(0, 470, 540, 31), turf + "00", turf)
