/** A comment or like by another user, on a post or comment of the signed-in user. */
export interface Interaction {
  id: number
  /** 1 for a comment, 2 for a like. */
  status: number
  /** For comments: 1 if it is on the user's post. For likes: 1 if it is on the user's comment. */
  type: number
  send?: { avatar: string; nickname: string }
  comment?: string
  /** The user's own comment, which was answered. */
  Comment_content?: string
  /** "该评论已被删除" if the comment was deleted. */
  isOperate?: string
  createtime_text: string
  /** Cover of the post. */
  image?: string
  /** 1: the user hasn't seen this comment or like yet. */
  is_read_data: number
  pid: number
  dynamic_id: number
  flag: number
  commentator_id: number
}

export const interactionText = ({ status, type }: Interaction) =>
  status === 1 ? (type === 1 ? '评论了你' : '回复了你的评论') : type === 1 ? '赞了你的评论' : '赞了你的动态'
